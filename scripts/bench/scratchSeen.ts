/*
 * Plays a list of career phases briefly and prints what the display and the game's state show in
 * each, then does the same once for classic mode. After that it drives one phase ten times and
 * prints geometries, textures, scene nodes and heap after each, so that growth from race to race
 * shows. The dispose methods are patched first, because those counts rest on the ids collected in
 * gone.
 */
import { BufferGeometry, Texture } from 'three';
import { test } from 'vitest';
import { elById } from '@/base/dom/elements';
import { CARREIRA_FASES } from '@/career/phases/careerPhases';
import { startMode } from '@/flow/run/runStart';
import { toMenu } from '@/flow/run/returnToMenu';
import { CareerDriver } from '../../tests/support/CareerDriver';
import { drivePhase, leavePhase, preparePhase } from '../../tests/support/careerRaces';
import { useHeadlessGame } from '../../tests/support/headlessGame';
const headless = useHeadlessGame({ params: { seed: '5' } });
/**
 * Sets of ids, so that an object disposed of twice is subtracted once.
 */
const gone = { g: new Set<number>(), t: new Set<number>() };
const gd = BufferGeometry.prototype.dispose, td = Texture.prototype.dispose;
BufferGeometry.prototype.dispose = function (this: any) { gone.g.add(this.id); gd.call(this); };
Texture.prototype.dispose = function (this: any) { gone.t.add(this.id); td.call(this); };
/**
 * The id of a fresh object stands for how many were made before it: id 120 with 90 disposed of
 * leaves 30. The two probes are never disposed of, so each call adds one to the next result.
 */
const live = () => ({ g: (new BufferGeometry() as any).id - gone.g.size, t: (new Texture() as any).id - gone.t.size });
const hud = () => [elById('hud-distance').previousElementSibling?.textContent, elById('hud-distance').textContent, elById('hud-best-label').textContent, elById('hud-best').textContent].join(' | ');
test('seen', async () => {
  const drive = headless(); const { game } = drive;
  for (const id of ['c4-02','c1-04','c1-13','c1-03','c1-15','c1-08','c1-07','c1-05','c1-20','c2-04','c2-01','c7-01','c6-01','c2-14','c1-08']) {
    const phase = CARREIRA_FASES.find((f) => f.id === id)!;
    const run = await preparePhase(drive, phase); run.begin();
    await drive.until(({ state }) => state === 'running');
    const d = new CareerDriver(game, run.fase);
    for (let i = 0; i < 300 && game.state === 'running'; i++) { d.drive(); await drive.frame(); }
    const seg: any = game.route.segments?.[0] ?? {};
    // Below the root, an object or array with more than 12 keys is printed as an ellipsis, which
    // keeps the line readable.
    console.log(id, phase.tipo, JSON.stringify(phase.pista), '::', hud(), ':: rain', game.weather.rainK.toFixed(2), 'inf', game.player.rules.infiniteBoost, 'seg', JSON.stringify(seg, (k, v) => (typeof v === 'object' && k !== '' && v !== null && Object.keys(v).length > 12 ? '…' : v))?.slice(0, 260));
    leavePhase(drive);
  }
  toMenu(game); startMode(game, 'classic'); await drive.until(({ state }) => state === 'running'); await drive.advance(2);
  console.log('classic', hud(), 'police allowed', game.careerRun.crPolice, game.careerRun.crPoliceMul, 'density', game.careerRun.crTraffic, 'mods', game.player.power.runMods, 'truck', game.traffic.truckScale, 'rivals', game.rivals.enabled);
  toMenu(game);
  const grid = CARREIRA_FASES.find((f) => f.id === 'c1-04')!;
  for (let n = 0; n < 10; n++) {
    await drivePhase(drive, { ...grid, meta: 600 }); leavePhase(drive); await drive.advance(1);
    // Node has this function only when started with its gc exposed; otherwise the heap figure may
    // include garbage not yet collected.
    (globalThis as any).gc?.();
    let nodes = 0; game.scene.traverse(() => nodes++);
    console.log('race', n, JSON.stringify(live()), 'nodes', nodes, 'heap', (process.memoryUsage().heapUsed / 1e6).toFixed(0));
  }
});
