/** Whether the warehouse's screen lies over the page, or its preview on the car. The shop's own 3D rests meanwhile. */
import { Listeners } from '@/base/collections/Listeners';

const listeners = new Listeners();
let isOpen = false;

export function galpaoOpen(): boolean {
  return isOpen;
}

export function onGalpaoToggle(listener: () => void): void {
  listeners.add(listener);
}

export function setGalpaoOpen(open: boolean): void {
  if (open === isOpen) return;
  isOpen = open;
  listeners.tell();
}
