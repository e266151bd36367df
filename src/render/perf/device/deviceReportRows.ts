/** A device report in words, so that the player sees what would be sent. The rows are plain text, never markup. */
import { keysOf } from '@/base/fields';
import { twoDigits } from '@/base/maths';
import type { PlatformKind } from '@/shell/deviceKind';
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';
import type { GpuDiaryEntry } from '../gpuDiary';
import type { DeviceReport } from './deviceReport';

// Registered while the module loads, before a row can ask for them. The names in braces are filled
// by the fields of the object given to `tr`: `soundVal` gets the report's `audio` as it is, so
// renaming one of its fields means changing the text too.
registerTexts({
  'sup.dev.where': 'Onde você joga',
  'sup.dev.iphoneApp': 'App do iPhone',
  'sup.dev.playApp': 'App da Play Store',
  'sup.dev.androidApp': 'App Android',
  'sup.dev.pcApp': 'App do PC',
  'sup.dev.iphoneWeb': 'iPhone (navegador)',
  'sup.dev.androidWeb': 'Android (navegador)',
  'sup.dev.web': 'Navegador',
  'sup.dev.device': 'Aparelho',
  'sup.dev.os': 'Sistema',
  'sup.dev.ua': 'Navegador (user agent)',
  'sup.dev.screen': 'Tela',
  'sup.dev.screenVal': '{scr} · densidade {dpr}',
  'sup.dev.ver': 'Versão do jogo',
  'sup.dev.gfx': 'Gráficos',
  'sup.dev.perf': 'Desempenho',
  'sup.dev.perfVal': '{avg} FPS em média (pior {low} FPS, quadro mais lento {ms} ms)',
  'sup.dev.stalls': 'Travadinhas',
  'sup.dev.stallsVal': '{n} (a maior: {ms} ms)',
  'sup.dev.sound': 'Som',
  'sup.dev.soundVal': '{state} · {rate} Hz · atraso {lat}s',
  'sup.dev.mem': 'Memória / núcleos',
  'sup.dev.net': 'Conexão',
  'sup.dev.saveData': ' · economia de dados',
  'sup.dev.gpu': 'Placa de vídeo',
  'sup.dev.mode': 'Onde estava no jogo',
  'sup.dev.bundle': 'Pacote do jogo',
  'sup.dev.heap': 'Memória do jogo',
  'sup.dev.diag': 'Travadas recentes',
  'sup.dev.errs': 'Últimos erros do jogo',
  'sup.dev.none': 'nenhum',
});

export type DeviceRow = [label: string, value: string];

/**
 * The Record type makes a new platform kind a type error here until it has a label.
 */
const PLATFORM_KEYS: Record<PlatformKind, TextKey> = {
  'iphone-app': 'sup.dev.iphoneApp',
  'android-play': 'sup.dev.playApp',
  'android-app': 'sup.dev.androidApp',
  'pc-app': 'sup.dev.pcApp',
  'iphone-web': 'sup.dev.iphoneWeb',
  'android-web': 'sup.dev.androidWeb',
  web: 'sup.dev.web',
};

/**
 * Leaves out every falsy part, so '', undefined, false and 0 bring no stray separator. A zero that
 * should show must already be text, as "0 km" is.
 */
const joined = (separator: string, ...parts: unknown[]): string => parts.filter(Boolean).join(separator);

/**
 * Builds one value for each possible row first and then keeps the rows that have something to say,
 * so a sparse report gives a short list without empty lines.
 */
export function deviceReportRows(report: DeviceReport): DeviceRow[] {
  const { fps, stalls, audio, mem, cores, net, heap } = report;
  const options = Object.entries(report.gfx ?? {}).map(([option, value]) => `${option}=${value}`);
  // The count shows only for repeats: n 3 gives "message (x3)", n 1 the bare message.
  const errors = report.errs.map(({ m, n }) => (n > 1 ? `${m} (x${n})` : m));
  // The keys do two jobs: their order is the order of the rows, and each is the end of a text key,
  // so `gpu` is labelled by "sup.dev.gpu". A new row needs its text under the same name. `errs`
  // falls back to a word for none, so that row is always there and comes last.
  const values = {
    where: tr(PLATFORM_KEYS[report.plat]),
    device: report.model,
    os: joined(' ', report.os, report.osVer),
    ua: report.ua,
    screen: tr('sup.dev.screenVal', { scr: report.scr, dpr: report.dpr }),
    ver: report.ver,
    gfx: joined(' · ', report.quality, options.join(' ')),
    perf: fps && tr('sup.dev.perfVal', { avg: fps.avg, low: fps.low, ms: fps.worstMs }),
    stalls: stalls && tr('sup.dev.stallsVal', { n: stalls.n, ms: stalls.maxMs }),
    sound: audio && tr('sup.dev.soundVal', audio),
    mem: (mem || cores) && `${mem ? `${mem} GB` : '?'} / ${cores || '?'}`,
    net: net && connectionText(net),
    gpu: report.gpu,
    mode: report.mode,
    bundle: report.bundle,
    heap: heap && `${heap} MB`,
    diag: report.diag?.map(diaryText).join(' | '),
    errs: errors.join(' | ') || tr('sup.dev.none'),
  };
  // An undefined, empty or zero value gives an empty array, which flatMap removes together with
  // its label.
  return keysOf(values).flatMap((row): DeviceRow[] => {
    const value = values[row];
    return value ? [[tr(`sup.dev.${row}`), value]] : [];
  });
}

function connectionText({ type, eff, save }: NonNullable<DeviceReport['net']>): string {
  // Joined without a separator, because the parts bring their own: "cellular", "3g" and saving on
  // give "cellular (3g) · economia de dados". With nothing known, "?" remains.
  return joined('', type || eff || '?', eff && ` (${eff})`, save && tr('sup.dev.saveData'));
}

/** "26/12 21:04:09 travada 2300 ms · 1.2 km · running city · low · 180 MB" */
function diaryText({ at, k, ms, km, w, q, mb }: GpuDiaryEntry): string {
  // Shown in the time zone of the device that draws the rows, not in UTC.
  const date = new Date(at);
  // getMonth counts from 0, hence the 1: December is 11 and becomes 12.
  const day = [date.getDate(), date.getMonth() + 1].map(twoDigits).join('/');
  const time = [date.getHours(), date.getMinutes(), date.getSeconds()].map(twoDigits).join(':');
  // A duration or heap of 0 is left out, and so is the km of -1 that marks an event outside a run,
  // while the very start still shows as "0 km".
  return joined(' · ', joined(' ', day, time, k, ms && `${ms} ms`), km >= 0 && `${km} km`, w, q, mb && `${mb} MB`);
}
