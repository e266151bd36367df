// What the staff can call to a player's road. By itself it comes seldom, and when it likes.
import { type Called, callTo } from '../../../store/staffCalls';
import { type AdminCommand, namedAccount } from '../../adminCommand';

/** @param answer what the command prints, for the player of that name */
function calling(what: Called, about: string, answer: (name: string) => string): AdminCommand {
  return {
    usage: '<player>',
    about,
    run(backEnd, [asked]) {
      const { id, name } = namedAccount(backEnd, asked);
      callTo(backEnd, what, id);
      return [answer(name)];
    },
  };
}

export const ghost = calling(
  'ghost',
  'The ghost car challenges the player at once, if they drive in free roam within the next minute.',
  (name) => `The ghost car is on its way to ${name}.`,
);

export const zone = calling(
  'glitch',
  "A glitch zone in the player's free-roam room or, alone, in the next 10 km block (the first is at 30 km).",
  (name) => `A glitch zone waits for ${name}.`,
);

export const terror = calling(
  'terror',
  "The player's next run that starts between 01:45 and 05:00 meets a terror stretch after 5.5 to 8 km.",
  (name) => `The road waits for ${name}.`,
);
