/** The headlight button: a tap switches the lights, a double tap changes their colour, a hold flashes them. */
import { TapGesture } from '@/base/TapGesture';
import type { HudSlots } from '@/hud/HudSlots';
import { onLetGo } from '@/player/input/letGo';

export function bindLightsButton(button: HTMLElement, slots: HudSlots): TapGesture {
  const gesture = new TapGesture({
    tap: () => slots.onToggleLights(),
    double: () => slots.onLightColor(),
    hold: (on) => {
      button.classList.toggle('flashing', on);
      slots.onFlash(on);
    },
  });
  button.addEventListener('pointerdown', (event) => {
    event.preventDefault();
    gesture.down();
  });
  button.addEventListener('pointerup', (event) => {
    event.preventDefault();
    gesture.up();
  });
  button.addEventListener('pointercancel', () => gesture.cancel());
  button.addEventListener('pointerleave', () => gesture.cancel());
  onLetGo(() => gesture.cancel());
  button.addEventListener('contextmenu', (event) => event.preventDefault());
  button.addEventListener('click', (event) => {
    event.preventDefault();
    // Only a keyboard clicks without a pointer; a pointer's click has been through the gesture already.
    if (event.detail === 0) slots.onToggleLights();
  });
  return gesture;
}
