/** What the relay takes from the players of a room, and the game's forms therefore let through. */

export const PRIVATE_ROOM = { password: /^[\p{L}\p{N}]{4,12}$/u, longestName: 20 } as const;

/** Of one line. */
export const ROOM_CHAT = { letters: 120, mentions: 3 } as const;
