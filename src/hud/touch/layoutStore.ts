/** The touch controls that a player can move, and the layouts saved for them: one per orientation and throttle mode. */
import { elById } from '@/base/dom/elements';
import { asRecord, isFiniteNumber, isRecord, keysOf, numberIn } from '@/base/fields';
import { readRecord, removeKey, writeJson } from '@/base/storage';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({
  'ctl.n.wheel': 'Volante',
  'ctl.n.brake': 'Freio',
  'ctl.n.throttle': 'Acelerar',
  'ctl.n.boost': 'Nitro',
  'ctl.n.look': 'Olhar para trás',
  'ctl.n.gear': 'Câmbio ▲▼',
  'ctl.n.lights': 'Faróis',
  'ctl.n.radio': 'Rádio (online)',
  'ctl.n.chat': 'Chat (online)',
  'ctl.n.staff': 'Menu da equipe',
});

const STORAGE_KEY = 'corvena.ctlLayout';

const CONTROLS = {
  left: { selector: '#controls [data-action="left"]', label: 'key.ArrowLeft' },
  right: { selector: '#controls [data-action="right"]', label: 'key.ArrowRight' },
  wheel: { selector: '#controls .steer-wheel', label: 'ctl.n.wheel' },
  brake: { selector: '#controls [data-action="brake"]', label: 'ctl.n.brake' },
  throttle: { selector: '#controls [data-action="throttle"]', label: 'ctl.n.throttle' },
  boost: { selector: '#controls [data-action="boost"]', label: 'ctl.n.boost' },
  look: { selector: '#controls [data-action="look"]', label: 'ctl.n.look' },
  gear: { selector: '#controls .gear-pad', label: 'ctl.n.gear' },
  lights: { selector: '#btn-lights', label: 'ctl.n.lights' },
  radio: { selector: '#btn-radio', label: 'ctl.n.radio' },
  chat: { selector: '#btn-chat', label: 'ctl.n.chat' },
  staff: { selector: '#btn-staff', label: 'ctl.n.staff' },
} as const;

export type CtlId = keyof typeof CONTROLS;
export const CTL_BUTTONS: readonly CtlId[] = keysOf(CONTROLS);
/** These stand in the HUD's right column. */
export const CTL_EXTRAS: readonly CtlId[] = ['lights', 'radio', 'chat', 'staff'];

const LAYOUT_KEYS = ['portrait.auto', 'portrait.manual', 'landscape.auto', 'landscape.manual'] as const;
export type CtlLayoutKey = (typeof LAYOUT_KEYS)[number];

/** The centre as shares of the app's width and height, and the control's own size factor. */
export interface CtlPlace {
  x: number;
  y: number;
  s: number;
}

export interface CtlLayout {
  scale: number;
  opacity: number;
  /** A control without an entry keeps its default centre. */
  btn: Partial<Record<CtlId, CtlPlace>>;
}

type CtlLayouts = Partial<Record<CtlLayoutKey, CtlLayout>>;

let hasStaffHandle = (): boolean => false;

/** Only staff and hosts have a handle to place; the live state knows who they are. */
export function offerStaffHandle(isOffered: () => boolean): void {
  hasStaffHandle = isOffered;
}

/** The extras that this player may see in some race. */
export function offeredExtras(): CtlId[] {
  return CTL_EXTRAS.filter((id) => id !== 'staff' || hasStaffHandle());
}

export function ctlButtonEl(id: CtlId): HTMLElement | null {
  return document.querySelector(CONTROLS[id].selector);
}

export function ctlLabel(id: CtlId): string {
  return tr(CONTROLS[id].label);
}

export function ctlOrientation(): 'landscape' | 'portrait' {
  return innerWidth > innerHeight ? 'landscape' : 'portrait';
}

export function ctlLayoutKey(): CtlLayoutKey {
  return `${ctlOrientation()}.${elById('controls').classList.contains('auto-throttle') ? 'auto' : 'manual'}`;
}

export function loadCtlLayouts(): CtlLayouts {
  const stored = readRecord(STORAGE_KEY);
  const layouts: CtlLayouts = {};
  for (const key of LAYOUT_KEYS) if (isRecord(stored[key])) layouts[key] = parseLayout(stored[key]);
  return layouts;
}

function parseLayout(value: unknown): CtlLayout {
  const raw = asRecord(value);
  const places = asRecord(raw.btn);
  const btn: CtlLayout['btn'] = {};
  for (const id of CTL_BUTTONS) {
    const { x, y, s } = asRecord(places[id]);
    // Entries that name no place at all would pile their controls up in the middle of the road.
    if (!isFiniteNumber(x) && !isFiniteNumber(y)) continue;
    btn[id] = { x: numberIn(x, 0, 1, 0.5), y: numberIn(y, 0, 1, 0.5), s: numberIn(s, 0.4, 3, 1) };
  }
  return { scale: numberIn(raw.scale, 0.6, 1.6, 1), opacity: numberIn(raw.opacity, 0, 1, 1), btn };
}

export function saveCtlLayouts(layouts: CtlLayouts): void {
  if (Object.keys(layouts).length === 0) removeKey(STORAGE_KEY);
  else writeJson(STORAGE_KEY, { v: 1, ...layouts });
}
