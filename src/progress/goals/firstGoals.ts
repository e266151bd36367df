/** The first steps into the game, for players without a journey: what each asks, and how far it has come. */
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({
  'lobby.g.r': 'Faça {n} corridas',
  'lobby.g.acc': 'Crie sua conta e salve seu carro',
  'lobby.g.mp': 'Entre na Pista livre',
  'lobby.g.lv': 'Chegue ao nível {n}',
  'lobby.g.ch': 'Diga oi para a galera no chat',
});

export type GoalAction = 'race' | 'account' | 'online' | 'chat';

export interface FirstGoal {
  id: string;
  act: GoalAction;
  text: string;
  /** What has been reached, of what is asked. */
  prog?: readonly [current: number, target: number];
  done: boolean;
}

export interface Beginner {
  races: number;
  loggedIn: boolean;
  /** Null where there are no levels. */
  level: number | null;
  racedOnline: boolean;
  hasChatted: boolean;
}

const LEVEL_GOAL = 3;

export function firstGoalsList({ races, loggedIn, level, racedOnline, hasChatted }: Beginner): FirstGoal[] {
  const raceGoal = (target: number): FirstGoal => ({
    id: `r${target}`,
    act: 'race',
    text: tr('lobby.g.r', { n: target }),
    prog: [Math.min(races, target), target],
    done: races >= target,
  });
  const levelGoal: FirstGoal[] =
    level === null
      ? []
      : [
          {
            id: 'lv',
            act: 'race',
            text: tr('lobby.g.lv', { n: LEVEL_GOAL }),
            prog: [Math.min(level, LEVEL_GOAL), LEVEL_GOAL],
            done: level >= LEVEL_GOAL,
          },
        ];
  const chatGoal: FirstGoal[] =
    loggedIn && races > 0 ? [{ id: 'ch', act: 'chat', text: tr('lobby.g.ch'), done: hasChatted }] : [];
  return [
    raceGoal(3),
    { id: 'acc', act: 'account', text: tr('lobby.g.acc'), done: loggedIn },
    { id: 'mp', act: 'online', text: tr('lobby.g.mp'), done: racedOnline },
    ...levelGoal,
    ...chatGoal,
    raceGoal(10),
  ];
}
