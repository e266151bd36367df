/** The name tags that levels give. The item of each is `tag:` and its key. */
import type { TagTable } from './fixedTags';

/**
 * The order of the entries matters: `LEVEL_TAG_IDS` takes it over through `Object.keys`, which
 * keeps the written order for keys like `lv50` but would sort bare numbers upwards. A new level
 * therefore goes between its neighbours, not at the end. The number in the key must match its
 * label, and `cutOf` also reads it from the third character on.
 */
export const LEVEL_TAGS: TagTable = {
  lv999: { label: 'NÍVEL 999', from: '#ffd978', to: '#00e5d0', ink: '#0b0a12' },
  lv900: { label: 'NÍVEL 900', from: '#8a2bff', to: '#0b0716', ink: '#efe2ff' },
  lv800: { label: 'NÍVEL 800', from: '#ffd27a', to: '#1a1206', ink: '#fff3d6' },
  lv700: { label: 'NÍVEL 700', from: '#c9d2dc', to: '#3a4452', ink: '#0d1016' },
  lv600: { label: 'NÍVEL 600', from: '#3a74ff', to: '#0a1430', ink: '#ffffff' },
  lv500: { label: 'NÍVEL 500', from: '#9d5cff', to: '#2a0a5c', ink: '#ffffff' },
  lv400: { label: 'NÍVEL 400', from: '#ff6a3a', to: '#5c1406', ink: '#ffffff' },
  lv300: { label: 'NÍVEL 300', from: '#3dd6c0', to: '#0d4a44', ink: '#ffffff' },
  lv200: { label: 'NÍVEL 200', from: '#b690ff', to: '#4a1fb0', ink: '#ffffff' },
  lv100: { label: 'NÍVEL 100', from: '#ffd36b', to: '#b9821b', ink: '#1f1404' },
  lv50: { label: 'NÍVEL 50', from: '#e4e8ee', to: '#6d7684', ink: '#11141a' },
  lv25: { label: 'NÍVEL 25', from: '#d79a62', to: '#6a3a1a', ink: '#ffffff' },
};

/** The highest first. */
export const LEVEL_TAG_IDS: readonly string[] = Object.keys(LEVEL_TAGS);
