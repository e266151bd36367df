/**
 * Puts the scenery of the lendas on the road ahead and takes it away behind. At most one piece is built in a frame, and
 * none is seen before its shaders are ready.
 */
import { tunnelGroup } from './effects/cursedTunnel';
import { ghostMaterial, passingGhost } from './effects/ghostTraffic';
import type { LendaDirector } from './LendaDirector';
import type { LendaFrame, LendaProp, PropFrame } from './legendRecords';
import type { Scenery } from './legendRun';

/**
 * State that outlives a frame: `buildNext` fills the list and `prepNext`, and `strike` takes a
 * piece out of the list.
 */
export class LendaStage {
  readonly standing: Scenery[] = [];
  /** Built in the last frame, and still to be made ready. */
  prepNext: Scenery | null = null;
  /**
   * Refilled in place by `updateProps`, so a prop that needs last frame's values has to copy them.
   */
  readonly frame: PropFrame = { d: 0, dt: 0, time: 0, calm: false, px: 0 };
}

export function stageScenery(lenda: LendaDirector, frame: LendaFrame): void {
  const { stage } = lenda;
  // Backwards, because `strike` splices the list that is being walked.
  for (let i = stage.standing.length - 1; i >= 0; i--) {
    if (!isDue(stage.standing[i], frame.d)) strike(stage, stage.standing[i]);
  }
  // Has to come before `prepNext` is used: a piece struck here reaches `showWhenReady` with a null
  // prop and is dropped.
  strikeCovered(lenda);
  const built = stage.prepNext;
  stage.prepNext = null;
  // A frame either readies the last piece or builds the next, so building and shader work do not
  // fall together. The prop is passed along to be compared after the wait.
  if (built) void showWhenReady(lenda, built, built.prop);
  else buildNext(lenda, frame.d);
  updateProps(lenda, frame);
}

/** A zone may be granted when the stretch that it silences stands already. */
function strikeCovered({ run, stage }: LendaDirector): void {
  for (let i = 0; i < run.terror.length; i++) {
    const { scenery, isCovered } = run.terror[i];
    if (isCovered && scenery.prop) strike(stage, scenery);
  }
}

/**
 * Both ends are open: at exactly `from` or `to` the piece is not due.
 */
const isDue = ({ from, to }: Scenery, d: number): boolean => d > from && d < to;

/**
 * May be called again for the same piece: the prop is null by then and `indexOf` gives -1.
 */
export function strike({ standing }: LendaStage, scenery: Scenery): void {
  scenery.prop?.dispose();
  scenery.prop = null;
  const place = standing.indexOf(scenery);
  if (place >= 0) standing.splice(place, 1);
}

export function clearStage(stage: LendaStage): void {
  while (stage.standing.length > 0) strike(stage, stage.standing[0]);
  stage.prepNext = null;
}

function buildNext(lenda: LendaDirector, d: number): void {
  const next = missingScenery(lenda, d);
  if (!next) return;
  const { host, stage } = lenda;
  const prop = next.build(host);
  // Hidden, yet already in the list, so `updateProps` keeps it in place until it is shown.
  prop.group.visible = false;
  host.scene.add(prop.group);
  next.prop = prop;
  stage.standing.push(next);
  stage.prepNext = next;
}

function missingScenery({ run }: LendaDirector, d: number): Scenery | null {
  for (let i = 0; i < run.terror.length; i++) {
    const { scenery, isCovered } = run.terror[i];
    // Without the test for `isCovered` a silenced stretch would be built and struck over and over.
    if (!scenery.prop && !isCovered && isDue(scenery, d)) return scenery;
  }
  for (let i = 0; i < run.glitch.length; i++) {
    const { signs, scenery } = run.glitch[i];
    if (!signs.prop && isDue(signs, d)) return signs;
    if (!scenery.prop && isDue(scenery, d)) return scenery;
  }
  return null;
}

async function showWhenReady(lenda: LendaDirector, scenery: Scenery, prop: LendaProp | null): Promise<void> {
  if (!prop) return;
  const { host } = lenda;
  const ready = [host.prepare(prop.group)];
  // A terror stretch also brings the tunnel and the passing ghosts, whose shaders would otherwise
  // be met in mid-drive.
  if (scenery.isTerror) {
    ready.push(host.prepare(tunnelGroup(lenda)), host.prepare(passingGhost(lenda)));
    host.warmGhosts(ghostMaterial);
  }
  await Promise.all(ready);
  // The piece may have been struck, or built anew, during the wait; a prop that is no longer the
  // current one stays hidden.
  if (scenery.prop === prop) prop.group.visible = true;
}

function updateProps({ stage, host }: LendaDirector, { d, dt, time, px }: LendaFrame): void {
  const { frame, standing } = stage;
  if (standing.length === 0) return;
  frame.d = d;
  frame.dt = dt;
  frame.time = time;
  frame.calm = host.calm();
  frame.px = px;
  for (let i = 0; i < standing.length; i++) standing[i].prop?.update(frame);
}
