// Turns launch switches on and off without a new build.
import { isOneOf, keysOf } from '@/base/fields';
import { LAUNCH_TABLE, type LaunchSwitch } from '@/base/launchTable';
import { launchSwitches, setSwitch, switchesSetByHand } from '../../../status/switches';
import { type AdminCommand, AdminError } from '../../adminCommand';
import { unknownName } from '../../nearNames';

const SWITCHES = keysOf(LAUNCH_TABLE);

function switchCalled(name: string): LaunchSwitch {
  if (isOneOf(name, SWITCHES)) return name;
  throw unknownName('switch', name, SWITCHES);
}

const WORDS: Readonly<Record<string, boolean | undefined>> = { on: true, off: false, default: undefined };

function parsed(argument: string): unknown {
  try {
    return Object.hasOwn(WORDS, argument) ? WORDS[argument] : JSON.parse(argument);
  } catch {
    throw new AdminError(`"${argument}" is neither on, off, default nor JSON.`);
  }
}

function switchValue(name: LaunchSwitch, argument: string): unknown {
  const { holds = 'boolean' } = LAUNCH_TABLE[name];
  const value = parsed(argument);
  if (value === undefined || value === false || typeof value === holds) return value;
  throw new AdminError(`"${name}" is ${holds === 'boolean' ? 'on or off' : `a JSON ${holds}`}, not ${argument}.`);
}

export const set: AdminCommand = {
  usage: '[<switch> on|off|default|<JSON>]',
  about: 'Lists the switches, or sets one. Open pages learn of it within a minute.',
  run(backEnd, [argument, value = '']) {
    const name = argument && switchCalled(argument);
    if (name) setSwitch(backEnd, name, switchValue(name, value));
    const switches = launchSwitches(backEnd);
    const byHand = switchesSetByHand(backEnd);
    return (name ? [name] : keysOf(switches).sort()).map(
      (each) => `${each}: ${JSON.stringify(switches[each] ?? false)}${Object.hasOwn(byHand, each) ? ' (by hand)' : ''}`,
    );
  },
};
