// A gamepad that is plugged in for one press.

const BUTTONS = 17;
const HELD_MS = 250;

export async function pressPad(button: number): Promise<void> {
  const buttons = Array.from({ length: BUTTONS }, () => ({ pressed: false, value: 0 }));
  const axes = [0, 0, 0, 0];
  plug([{ id: 'Walk (STANDARD GAMEPAD)', index: 0, connected: true, mapping: 'standard', axes, buttons }]);
  for (const pressed of [false, true, false]) {
    buttons[button] = { pressed, value: Number(pressed) };
    await new Promise((resolve) => setTimeout(resolve, HELD_MS));
    await frame();
    await frame();
  }
  plug([]);
}

/** The game reads its pads once a frame, and a busy machine draws few. */
const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));

function plug(pads: object[]): void {
  Object.defineProperty(navigator, 'getGamepads', { value: () => pads, configurable: true });
  dispatchEvent(new Event(pads.length > 0 ? 'gamepadconnected' : 'gamepaddisconnected'));
}
