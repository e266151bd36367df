/** What the achievements ask that bring a name tag. Their server counts by it, and the tag's own card tells it. */
import type { CONQUEST_TAGS } from './fixedTags';

/** By tag, in the measure of its deed. They stand in stored ids: with another goal, it is another achievement. */
export const TAG_GOALS: Readonly<Record<keyof typeof CONQUEST_TAGS, number>> = {
  cqodo: 10_000,
  cqlonga: 10_000,
  cqhorizonte: 300_000,
  cqlivre: 100_000,
  cqfolego: 45,
  cqsombra: 250_000,
  cqfuga: 250,
  cqescap: 25,
  cqrasp: 5000,
  cqfio: 50_000,
  cqagulha: 200,
  cqnitro: 300,
  cqveloz: 160,
  cqrelamp: 320,
  cqvit: 50,
  cqrei: 100,
  cqmarca: 15,
  cqsober: 8,
  cqtopo: 5,
  cqfiel: 30,
  cqcem: 100,
  cqamb: 15,
  cqpasse: 30,
  cqcol: 15,
};
