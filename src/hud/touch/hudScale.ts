/** The player's HUD size, as far as the screen has room for it. The style sheets read it from variables on the root. */
import { Listeners } from '@/base/collections/Listeners';
import { numberIn } from '@/base/fields';
import { clamp, roundTo } from '@/base/maths';

const SCALE = { least: 0.6, most: 1.3, leastForControls: 0.68 } as const;
/** What the HUD needs at its usual size, and what the two groups of controls need side by side. */
const ROOM_PX = { lyingHeight: 330, uprightWidth: 340, uprightControls: 375 } as const;

const DECIMALS = 3;

const scale = { wanted: 1, applied: 1 };
const changeListeners = new Listeners();

export function setHudScale(wanted: number): void {
  scale.wanted = numberIn(wanted, SCALE.least, SCALE.most, 1);
  addEventListener('resize', applyHudScale);
  applyHudScale();
}

export function hudScaleNow(): number {
  return scale.applied;
}

export function onHudScaleChange(listener: () => void): void {
  changeListeners.add(listener);
}

function applyHudScale(): void {
  const lying = innerWidth > innerHeight;
  const room = lying ? innerHeight / ROOM_PX.lyingHeight : innerWidth / ROOM_PX.uprightWidth;
  const applied = roundTo(Math.min(scale.wanted, clamp(room, 1, SCALE.most)), DECIMALS);
  const controls = lying ? applied : Math.min(applied, Math.max(1, innerWidth / ROOM_PX.uprightControls));
  const variables = {
    '--hud-k': applied,
    '--hud-kc': Math.max(SCALE.leastForControls, controls),
    // The right column's buttons are drawn smaller with the rest, but keep their places a thumb apart.
    '--hud-rk': Math.max(1, applied) / applied,
    '--hud-v': Math.min(1, applied),
  };
  const root = document.documentElement;
  for (const [name, value] of Object.entries(variables)) root.style.setProperty(name, String(roundTo(value, DECIMALS)));
  root.classList.toggle('hudk-on', applied !== 1);
  if (applied === scale.applied) return;
  scale.applied = applied;
  changeListeners.tell();
}
