/**
 * One pass of the alert layout. The alerts choose their places in the order of their priority; one that finds none is
 * made narrow and tries again, and if that fails it waits unseen until there is room.
 */
import type { SafeInsets } from '@/shell/safeArea';
import { isRaised, naturalBox, seenBox, setAlertOffset, solidBox } from './alertBoxes';
import { type AlertKind, COACH_OBSTACLES } from './alertTable';
import { type Box, coachShift, FreePlaces } from './freePlaces';

export interface Alert {
  element: HTMLElement;
  kind: AlertKind;
}

const NARROW = 'av-narrow';
const WAITING = 'av-wait';
/** While the HUD has this attribute, the alerts stand as they will once they have popped up. */
const MEASURING = 'data-measuring';

export function isPoliceAlert({ element }: Alert): boolean {
  return element.classList.contains('police');
}

/** The raised alerts, most urgent first. The others forget where they stood. */
export function raisedAlerts(alerts: readonly Alert[]): Alert[] {
  const raised = alerts.filter(({ element }) => isRaised(element));
  for (const alert of alerts) {
    if (raised.includes(alert)) continue;
    setAlertOffset(alert.element, 0, 0);
    for (const mark of [NARROW, WAITING]) alert.element.classList.toggle(mark, false);
  }
  const priorityOf = (alert: Alert): number => (isPoliceAlert(alert) && alert.kind.police) || alert.kind.priority;
  const orderOf = (alert: Alert): number => alerts.indexOf(alert) * (alert.kind.newestFirst ? -1 : 1);
  return raised.sort((a, b) => priorityOf(b) - priorityOf(a) || orderOf(a) - orderOf(b));
}

/** Answers whether an alert is left waiting. */
export function placeAlerts(
  hud: HTMLElement,
  alerts: readonly Alert[],
  parts: readonly HTMLElement[],
  insets: SafeInsets,
): boolean {
  const standsApart = (part: HTMLElement): boolean =>
    !alerts.some(({ element }) => element.contains(part) || part.contains(element));
  const obstacles = parts.filter(standsApart);
  hud.toggleAttribute(MEASURING, true);
  try {
    let homeless = attempt(alerts, obstacles, insets);
    const wide = homeless.filter(({ classList }) => !classList.contains(NARROW));
    for (const { classList } of wide) classList.add(NARROW);
    if (wide.length > 0) homeless = attempt(alerts, obstacles, insets);
    for (const { element } of alerts) element.classList.toggle(WAITING, homeless.includes(element));
    return homeless.length > 0;
  } finally {
    hud.toggleAttribute(MEASURING, false);
  }
}

/** Measures everything before it moves anything, so the page is laid out once. Answers who found no place. */
function attempt(alerts: readonly Alert[], obstacles: readonly HTMLElement[], insets: SafeInsets): HTMLElement[] {
  const places = new FreePlaces(innerWidth, innerHeight, insets, boxesOf(obstacles, seenBox));
  const boxes = alerts.map(({ element }) => naturalBox(element));
  const homeless: HTMLElement[] = [];
  for (const [index, { element, kind }] of alerts.entries()) {
    const box = boxes[index];
    if (!box) continue;
    const shift = places.claim(box, kind.bands);
    if (!shift) homeless.push(element);
    setAlertOffset(element, shift?.x ?? 0, shift?.y ?? 0);
  }
  return homeless;
}

/** The coach's box gives way to the instruments; the alerts then give way to it. */
export function placeCoach(hud: HTMLElement, coach: HTMLElement, active: boolean): void {
  const box = active && isRaised(coach) ? naturalBox(coach) : null;
  if (!box) {
    setAlertOffset(coach, 0, 0);
    return;
  }
  for (const button of boxesOf(coach.querySelectorAll<HTMLElement>('.coach-mini'), (one) => naturalBox(one, coach))) {
    box.x = Math.min(box.x, button.x);
    box.r = Math.max(box.r, button.r);
    box.b = Math.max(box.b, button.b);
  }
  const obstacles = boxesOf(hud.querySelectorAll<HTMLElement>(COACH_OBSTACLES.join()), coachObstacleBox);
  const { x, y } = coachShift(box, obstacles, innerWidth);
  setAlertOffset(coach, x, y);
}

/** A read-out of the top row is as wide as its column; only its writing is in the way. */
function coachObstacleBox(element: HTMLElement): Box | null {
  const box = seenBox(element);
  if (!box || !element.parentElement?.classList.contains('hud-top')) return box;
  const writing = document.createRange();
  writing.selectNodeContents(element);
  return solidBox(writing);
}

function boxesOf(elements: Iterable<HTMLElement>, measure: (element: HTMLElement) => Box | null): Box[] {
  return [...elements].map(measure).filter((box) => box !== null);
}
