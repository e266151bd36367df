// A stand-in for the browser's list of gamepads, for tests in Node and in the browser alike.

const STANDARD_BUTTONS = 17;
const WHEEL_BUTTONS = 24;

export class FakePad {
  connected = true;
  index = -1;
  readonly buttons: { pressed: boolean; value: number }[];
  /** The effects that it was asked to play. */
  readonly rumbles: GamepadEffectParameters[] = [];
  readonly vibrationActuator = {
    playEffect: async (_kind: string, effect: GamepadEffectParameters) => this.rumbles.push(effect),
  };

  constructor(
    readonly id: string,
    readonly mapping: 'standard' | '',
    readonly axes: number[],
    buttonCount: number,
  ) {
    this.buttons = Array.from({ length: buttonCount }, () => ({ pressed: false, value: 0 }));
  }

  press(button: number, value = 1): void {
    Object.assign(this.buttons[button], { pressed: value > 0, value });
  }
}

export function standardPad(id = 'Test Pad (STANDARD GAMEPAD Vendor: 0001 Product: 0002)'): FakePad {
  return new FakePad(id, 'standard', [0, 0, 0, 0], STANDARD_BUTTONS);
}

export const WHEEL_ID = 'G29 Driving Force Racing Wheel';

/** Axis 0 steers; throttle and brake are axes 1 and 2, and rest at 1. */
export function steeringWheel(): FakePad {
  return new FakePad(WHEEL_ID, '', [0, 1, 1], WHEEL_BUTTONS);
}

export const WHEEL_MAPPING = {
  steer: { axis: 0, right: 1, center: 0 },
  throttle: { axis: 1, rest: 1, full: -1 },
  brake: { axis: 2, rest: 1, full: -1 },
  buttons: { boost: 6, look: 7, lights: 8, pause: 9 },
};

export class PadPorts {
  private readonly slots: (FakePad | null)[] = [null, null, null, null];

  constructor() {
    Object.defineProperty(navigator, 'getGamepads', { value: () => this.slots, configurable: true });
  }

  plug(pad: FakePad): FakePad {
    pad.index = this.slots.indexOf(null);
    this.slots[pad.index] = pad;
    dispatchEvent(new Event('gamepadconnected'));
    return pad;
  }

  pullOut(pad: FakePad): void {
    this.slots[pad.index] = null;
    dispatchEvent(new Event('gamepaddisconnected'));
  }

  pullAllOut(): void {
    for (const pad of this.slots) if (pad) this.pullOut(pad);
  }
}
