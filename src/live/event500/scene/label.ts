/** Keeps the label with the leader's name and distance beside the rock, wherever that is on the screen. */
import { type PerspectiveCamera, Vector3 } from 'three';
import { setText } from '@/base/dom/html';
import { fmtInt } from '@/shell/text/formats';
import { tr } from '@/shell/text/texts';
import { E5_RUN } from '../event500Records';
import type { Evento500Scene } from './Evento500Scene';
import { bannerTopOf, type EventOverlay, hudBarBottom, sendLabelAway } from './overlay';
import { countedDigit, type ScenePhase } from './phases';

/** In px: between the label and the rock, the nitro or the banner, and the edges of the screen. */
const LABEL = { besideRock: 10, below: 6, edge: 8, lowest: 0.62 } as const;
/** Beside the rock, in its own space, and how far off the screen that may be. */
const ANCHOR = { left: -95, height: 0.55, seenFrom: -1.3, seenTo: 1.6 } as const;
/** The shown distance runs after the real one: by these shares a second, which differ while it is far off. */
const ROLL = { there: 0.5, far: 2000, perS: 6, farPerS: 2.5 } as const;
const DIGITS_EVERY_S = 0.05;

const anchor = new Vector3();

/** Keeps the label beside the rock, where `height` metres of it stand. */
export function updateLabel(scene: Evento500Scene, dt: number, camera: PerspectiveCamera, height: number): void {
  const { overlay, rock, grow, lastD } = scene;
  anchor.set(ANCHOR.left * grow, ANCHOR.height * height, 0);
  rock.root.localToWorld(anchor).project(camera);
  if (anchor.z > 1 || anchor.x < ANCHOR.seenFrom || anchor.x > ANCHOR.seenTo) {
    sendLabelAway(overlay);
    return;
  }
  rollDistance(overlay, lastD, dt);
  writeLabel(scene);
  placeLabel(scene, (anchor.x / 2 + 0.5) * overlay.vw, (-anchor.y / 2 + 0.5) * overlay.vh);
}

function rollDistance(overlay: EventOverlay, distance: number, dt: number): void {
  const missing = distance - overlay.shownD;
  const rate = Math.abs(missing) > ROLL.far ? ROLL.farPerS : ROLL.perS;
  if (Math.abs(missing) < ROLL.there) overlay.shownD = distance;
  else overlay.shownD += missing * Math.min(1, dt * rate);
}

function placeLabel({ overlay, pose, time }: Evento500Scene, besideX: number, besideY: number): void {
  const { vw, vh, labelW, labelH, labelAt } = overlay;
  const halfWidth = labelW / 2;
  const fromLeft = Math.max(halfWidth + LABEL.edge, besideX - halfWidth - LABEL.besideRock);
  const restX = Math.min(vw - halfWidth - LABEL.edge, fromLeft);
  const highest = takenAbove(overlay, restX - halfWidth) + LABEL.below + labelH / 2;
  const restY = Math.min(LABEL.lowest * vh, Math.max(besideY, highest));
  const tenthsX = Math.round(10 * (restX + pose.labelShake * Math.sin(61 * time)));
  const tenthsY = Math.round(10 * (restY + 0.6 * pose.labelShake * Math.cos(47 * time)));
  if (tenthsX === labelAt.x && tenthsY === labelAt.y) return;
  labelAt.x = tenthsX;
  labelAt.y = tenthsY;
  overlay.label.style.transform = `translate(${tenthsX / 10}px,${tenthsY / 10}px) translate(-50%,-50%)`;
}

/** Down to where the screen belongs to the nitro, the banner and the read-outs, for a label that begins at `left`. */
function takenAbove(overlay: EventOverlay, left: number): number {
  const { bannerT, bannerH, column } = overlay;
  const middle = bannerT < 0 ? hudBarBottom(overlay) : bannerTopOf(overlay) + bannerH;
  return left < column.right ? Math.max(middle, column.bottom) : middle;
}

function writeLabel(scene: Evento500Scene): void {
  const { overlay, phase, lastN, lastMore, time } = scene;
  const { said, lines, shownD, label } = overlay;
  const exploded = phase === 'boom' && scene.boomed;
  const digit = countedDigit(scene);
  const metres = Math.floor(shownD);
  const isSame =
    said.name === lastN &&
    said.phase === phase &&
    said.exploded === exploded &&
    said.digit === digit &&
    said.more === lastMore;
  if (isSame && (digit > 0 || exploded || metres === said.metres || time - said.metresAt <= DIGITS_EVERY_S)) return;
  said.metres = metres;
  said.metresAt = time;
  setText(lines[1], digit > 0 ? String(digit) : exploded ? tr('e5.boom') : `${fmtInt(metres)} m`);
  if (isSame) return;
  said.name = lastN;
  said.phase = phase;
  said.exploded = exploded;
  said.digit = digit;
  said.more = lastMore;
  setText(lines[0], lastN);
  setText(lines[2], remarkOf(phase, lastMore));
  label.classList.toggle('e5-cd', digit > 0);
}

function remarkOf(phase: ScenePhase, more: number): string {
  if (phase === 'crumble') return tr('e5.end');
  if (phase === 'count') return `${fmtInt(E5_RUN.fromM / 1000)} km`;
  return more > 0 ? tr('e5.more', { n: more }) : '';
}
