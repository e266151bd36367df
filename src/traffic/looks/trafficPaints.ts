/** The colours of civilian traffic. Repeats weight a uniform pick, and the order decides the colours of seeded runs. */

const OFF_WHITE = 0xe9eae6;
const SILVER = 0xaeb3ba;
const NEAR_BLACK = 0x15171b;
const GREY = 0x868b93;
const GRAPHITE = 0x3b3f46;
const DARK_RED = 0x8e1b1f;

export const TRAFFIC_PAINTS: readonly number[] = [
  OFF_WHITE,
  SILVER,
  NEAR_BLACK,
  OFF_WHITE,
  GREY,
  GRAPHITE,
  DARK_RED,
  NEAR_BLACK,
  SILVER,
  OFF_WHITE,
];
