/** What page and server agree on about push notifications. */

/** What a player can turn off one by one. A feature that sends push adds its topic here and its row to the pane. */
export const PUSH_TOPICS = [
  'rank',
  'daily',
  'reward',
  'mail',
  'likes',
  'dm',
  'mention',
  'staff',
  'back',
  'news',
  'cx',
] as const;
export type PushTopic = (typeof PUSH_TOPICS)[number];

/** The screens that a tapped notification can open, as the parameter `n` of its address. */
export type PushTarget = 'rank' | 'daily' | 'reward' | 'mail' | 'bonus' | 'cx' | 'chat' | 'dm';

/** For turning notifications on: so much gold, so long after it. */
export const PUSH_BONUS = { gold: 1000, hours: 6 } as const;

/** What a server with stand-ins hands out for a key, and where the pretend subscriptions then point. */
export const STAND_IN_PUSH = { key: 'stand-in', origin: 'https://push.stand-in.invalid' } as const;
