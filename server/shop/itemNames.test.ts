import { expect, test } from 'vitest';
import { itemId } from '@/cars/owned/ownedItems';
import { ACHIEVEMENTS } from '../progress/achievements/achievementList';
import { EVENTS } from '../progress/events/eventList';
import { nameOfItem } from './itemNames';

test('whatever events and achievements bring is known to the game', () => {
  const ofEvents = EVENTS.flatMap(({ missions, shop, onOffer }) => [
    ...missions.flatMap(({ reward }) => reward.item ?? []),
    ...shop.map(({ item }) => item),
    ...onOffer,
  ]);
  const tags = ACHIEVEMENTS.flatMap(({ tag }) => (tag ? itemId('tag', tag) : []));
  expect([...ofEvents, ...tags].filter((item) => nameOfItem(item) === item)).toEqual([]);
});
