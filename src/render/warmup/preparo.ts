/**
 * The warm-up for drivers that block the page while they compile. In the idle turns of the menu it compiles one
 * sample of everything that a race can show; a race that starts earlier finishes the rest before its countdown.
 */
import { InstancedMesh, type Object3D, SkinnedMesh } from 'three';
import { sleep } from '@/base/frames';
import { gateTurn, type WarmLevel, warmBudget, warmGateOn, warmReset, warmTimed } from '@/base/loading/warmGate';
import { bootMark } from '@/base/perfLog';
import { type Drawable, drawablesOf, hangsUnder, holdsLight } from './sceneWalks';

export interface PreparoHost {
  scene: Object3D;
  /** Each builds a stand-in for something that is not in the scene. */
  parts: readonly (() => Object3D)[];
  /** Uploads the object's textures and compiles its programs, at once. */
  compile(object: Object3D): void;
  /** Links programs that are waiting, and answers how many. */
  touch(level: WarmLevel): number;
  /** Whether idle work may run now. */
  ready(): boolean;
  programs(): number;
}

interface Preparo {
  host: PreparoHost;
  /** What is left, in order. */
  parts: (() => Object3D)[];
  samples: Object3D[];
}

const LEVEL = 0;
const RETRY_MS = { gate: 250, host: 500 } as const;
const PART_PLACE = { y: -30, z: -40 } as const;

let running: Preparo | null = null;

export function preparoActive(): boolean {
  return running !== null;
}

/** What decides which program an object is drawn with. */
function programSignature(object: Drawable): string {
  const { attributes, morphAttributes } = object.geometry;
  const instancing = object instanceof InstancedMesh ? (object.instanceColor ? 'ic' : 'i') : '';
  return [
    [object.material].flat().map(({ uuid }) => uuid),
    object.type,
    instancing,
    object instanceof SkinnedMesh ? 's' : '',
    object.receiveShadow ? 'r' : '',
    Object.keys(attributes).sort().join('|'),
    Object.keys(morphAttributes).sort().join('|'),
  ].join(';');
}

/** One object for each program of the scene. One that holds a light is no use: that light would count twice. */
export function programSamples(scene: Object3D): Object3D[] {
  const samples = new Map<string, Object3D>();
  for (const object of drawablesOf(scene)) {
    const signature = programSignature(object);
    if (!samples.has(signature) && !holdsLight(object)) samples.set(signature, object);
  }
  return [...samples.values()];
}

export function startPreparo(host: PreparoHost): void {
  running = { host, parts: [...host.parts], samples: programSamples(host.scene) };
  void workInMenu(running);
}

function hasWork({ parts, samples }: Preparo): boolean {
  return parts.length + samples.length > 0;
}

function takeNext({ host, parts, samples }: Preparo): Object3D | undefined {
  const part = parts.shift()?.();
  if (!part) {
    const sample = samples.shift();
    return sample && hangsUnder(sample, host.scene) ? sample : undefined;
  }
  part.position.set(0, PART_PLACE.y, PART_PLACE.z);
  part.updateMatrixWorld(true);
  return part;
}

function compileNext(preparo: Preparo): void {
  try {
    const object = takeNext(preparo);
    if (object) preparo.host.compile(object);
  } catch {
    // What cannot be built or compiled here is compiled when it is first drawn.
  }
}

/** Objects whose program exists cost next to nothing, so this lasts about one compilation. */
function compileOneProgram(preparo: Preparo, mayGoOn: () => boolean = () => true): void {
  const before = preparo.host.programs();
  do compileNext(preparo);
  while (hasWork(preparo) && preparo.host.programs() <= before && mayGoOn());
}

function finish(mark: string): void {
  running = null;
  warmReset(LEVEL);
  bootMark(mark);
}

async function workInMenu(preparo: Preparo): Promise<void> {
  const { host } = preparo;
  while (!warmGateOn()) await sleep(RETRY_MS.gate);
  for (;;) {
    const budgetMs = await gateTurn(LEVEL);
    if (running !== preparo) return;
    if (!host.ready()) await sleep(RETRY_MS.host);
    else if (host.touch(LEVEL) > 0) continue;
    else if (hasWork(preparo)) warmTimed(() => spendTurn(preparo, budgetMs));
    else return finish('preparo-menu');
  }
}

/** Building a part is a turn's work by itself. */
function spendTurn(preparo: Preparo, budgetMs: number): void {
  const deadline = performance.now() + budgetMs;
  if (preparo.parts.length > 0) compileNext(preparo);
  else compileOneProgram(preparo, () => performance.now() < deadline && warmBudget(LEVEL) > 0);
}

/** Before a race: compiles until there is one new program. True once nothing is left. */
export function stepPreparo(): boolean {
  if (!running) return true;
  compileOneProgram(running);
  if (hasWork(running)) return false;
  finish('preparo-largada');
  return true;
}

export function flushPreparo(): void {
  while (!stepPreparo());
}
