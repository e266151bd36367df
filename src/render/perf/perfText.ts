/** The lines of the performance panel. They are for the team, and are not translated. */
import type { PerfMonitor } from './PerfMonitor';
import { hitchTotals, recentFigures, stretchFigures, UNAVAILABLE } from './perfFigures';
import { deviceOf } from './perfReport';

/**
 * The panel prints the full spike count but lists just the tail of the array: with 9 spikes it
 * says 9 and shows the last four.
 */
const SPIKES_SHOWN = 4;

/**
 * Tests for null and not for falsiness, so a real 0 is printed as 0.
 */
const shown = (figure: number | null): number | string => figure ?? '-';
/**
 * A missing figure keeps its place: 12 and null give "12/-", so the reader still knows which
 * percentile is absent.
 */
const slashed = (...figures: (number | null)[]): string => figures.map(shown).join('/');
/**
 * Falsy parts drop out, which lets callers pass `value && text` for optional parts. A bare 0 would
 * vanish too, so numbers must arrive inside a text.
 */
const spaced = (...parts: unknown[]): string => parts.filter(Boolean).join('  ');
const yesOrNo = (on: boolean): string => (on ? 'sim' : 'não');

function frameLines(monitor: PerfMonitor): string[] {
  const { fps, intervalMs: iv, cpuMs, renderCpuMs, gpuMs, drawCalls, triangles } = recentFigures(monitor);
  const { internal, pixelRatio, auto } = monitor.source.render();
  const { quality, qualityAuto, autoAdj } = monitor.source.extra();
  // UNAVAILABLE takes the place of the whole figures object, so it must be ruled out before p50
  // and p95 are read.
  const gpu = gpuMs === UNAVAILABLE ? gpuMs : `${slashed(gpuMs.p50, gpuMs.p95)}ms`;
  const setting = `${quality}${qualityAuto ? ' auto' : ''}${autoAdj ? '' : ' · ajuste auto desligado'}`;
  // Shown only behind the latest auto-resolution decision; while that log is empty, the ceiling
  // does not appear at all.
  const ceiling = auto.ceilingFor > 0 ? ` · teto ${auto.ceiling} por ${auto.ceilingFor}s` : '';
  return [
    `FPS ${shown(fps)}  quadro ${slashed(iv.p50, iv.p95, iv.p99)}ms (p50/95/99)`,
    `CPU ${slashed(cpuMs.p50, cpuMs.p95)}ms  desenho ${slashed(renderCpuMs.p50, renderCpuMs.p95)}  GPU ${gpu}`,
    `${drawCalls} chamadas  ${Math.round(triangles / 1000)}k triâng.  ${internal.join('×')} (${pixelRatio}x)  ${setting}`,
    ...auto.log.slice(-1).map((decision) => `res. auto: ${decision}${ceiling}`),
  ];
}

/** How a match's link holds, and how late the others' cars are drawn for it. */
function linkLines({ source }: PerfMonitor): string[] {
  // Without `net` there is no link to describe and the section adds no lines. `interp` may be
  // missing on its own, which drops just its part.
  const { net, interp } = source.extra();
  if (!net) return [];
  const { rttMs, gapMs, stateBytes, inPerSec, inKBps, outPerSec } = net;
  // The round trip is either a ready text, printed as it is, or a set of figures.
  const ping = typeof rttMs === 'string' ? rttMs : `${slashed(rttMs.p50, rttMs.p95)}ms ±${rttMs.jitter}`;
  const hole = gapMs ? `${slashed(gapMs.p95, gapMs.max)}ms >250:${gapMs.over250}` : '-';
  return [
    spaced(
      `rede: ping ${ping}`,
      `↓${inPerSec}/s ${inKBps}KB/s`,
      `↑${outPerSec}/s`,
      stateBytes && `posição ${stateBytes}B`,
    ),
    spaced(
      `buraco ${hole} rajada ${net.bursts}`,
      `proc ${net.procMsPerSec}ms/s máx ${net.procMaxMs}`,
      `quedas ${slashed(net.drops, net.rejoins)}`,
      interp &&
        `interp ${slashed(interp.delayMs, interp.worstDelayMs)}ms atras. ${interp.late} recom. ${interp.resets}`,
    ),
  ];
}

function hitchLines({ session }: PerfMonitor): string[] {
  const { over50, over100 } = hitchTotals(session);
  // A state in which no program was added has no entry in the map, hence the zeros. The race
  // figure includes the countdown: 3 then and 2 while running print as "corrida 5 (contagem 3)".
  const inCountdown = session.programsByState.get('countdown') ?? 0;
  const inRace = inCountdown + (session.programsByState.get('running') ?? 0);
  const line = `engasgos >50ms ${over50}  >100ms ${over100}  programas+ corrida ${inRace} (contagem ${inCountdown})`;
  // `session.stretch` is the key of the current stretch. Until it has an entry, the totals stand
  // alone.
  const stretch = session.stretches.get(session.stretch);
  if (!stretch) return [line];
  const { fps, over25Pct, maxMs, programsAdded } = stretchFigures(stretch);
  const figures = `${shown(fps)} fps  >25ms ${shown(over25Pct)}%  pior ${maxMs}ms  programas+ ${programsAdded}`;
  return [line, `trecho ${session.stretch}: ${figures}`];
}

function detailLines({ source, session: { spikes } }: PerfMonitor): string[] {
  const { post, programs, geometries, textures, auto } = source.render();
  // Picks the fields for the JSON line by hand, which keeps the decision log and the ceiling out
  // of it.
  const { ratio, bound, trial, struggle, enabled } = auto;
  const { state, km, fpsCap, caches } = source.extra();
  const { gpu, version, build, store, native } = deviceOf(source);
  const effects = post ? `AA ${post.samples} bloom ${yesOrNo(post.bloom)} acab. ${yesOrNo(post.grade)}` : 'desligado';
  return [
    `pós: ${effects}  limite ${fpsCap || 'sem'} fps`,
    `programas ${programs}  geometrias ${geometries}  texturas ${textures}`,
    `caches ${JSON.stringify(caches)}`,
    `resolução auto ${JSON.stringify({ ratio, bound, trial, struggle, enabled })}`,
    `tela ${state} ${km}km  picos ${spikes.length}`,
    ...spikes.slice(-SPIKES_SHOWN).map(({ iv, cpu, events }) => `  pico ${iv}ms cpu ${cpu} ${events.join(', ')}`),
    gpu,
    `v${version} ${build} ${store}${native ? ' app' : ''}`,
  ];
}

/**
 * The detail figures are gathered only when `full` is set; the short panel puts a one-line hint in
 * their place.
 */
export function panelText(monitor: PerfMonitor, full: boolean): string {
  const details = full ? detailLines(monitor) : ['(toque para detalhes)'];
  return [...frameLines(monitor), ...linkLines(monitor), ...hitchLines(monitor), ...details].join('\n');
}
