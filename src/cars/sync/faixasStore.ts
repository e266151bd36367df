/** Stripes belong to a model, not to the current look: this keeps those of each of the player's cars on the device. */
import { asRecord, isRecord } from '@/base/fields';
import { once } from '@/base/once';
import { readRecord, writeJson } from '@/base/storage';
import type { CarLook, StripeFields } from '@/cars/look/carLook';
import { readStripes, replaceStripes, sanitizeStripes, writeStripes } from '@/cars/look/stripes';
import { perso2On } from '@/shell/launch/featureSwitches';

const STORE_KEY = 'corvena.faixas';
const MAX_CARS = 80;
const MODEL_ID = /^[a-z0-9_]{1,24}$/;

interface FaixasStore {
  /** Whose stripes they are, in lower case. */
  owner: string;
  cars: Map<string, StripeFields>;
}

function readCars(sent: unknown): FaixasStore['cars'] {
  const cars: FaixasStore['cars'] = new Map();
  for (const [model, fields] of Object.entries(asRecord(sent)).slice(0, MAX_CARS)) {
    const stripes = sanitizeStripes(asRecord(fields));
    if (MODEL_ID.test(model) && stripes.fa1) cars.set(model, stripes);
  }
  return cars;
}

const store = once((): FaixasStore => {
  const { u, cars } = readRecord(STORE_KEY);
  return typeof u === 'string' && isRecord(cars) ? { owner: u, cars: readCars(cars) } : { owner: '', cars: new Map() };
});

function write(): void {
  writeJson(STORE_KEY, { u: store().owner, cars: Object.fromEntries(store().cars) });
}

/** The server's copy takes the place of the device's. */
export function faixasFromServer(name: string, cars: unknown): void {
  Object.assign(store(), { owner: name.toLowerCase(), cars: readCars(cars) });
  write();
}

/** Another player begins without stripes. */
export function faixasForUser(name: string): void {
  if (name.toLowerCase() !== store().owner) faixasFromServer(name, {});
}

export function carFaixas(model: string): StripeFields {
  return { ...store().cars.get(model) };
}

export function setCarFaixas(model: string, fields: StripeFields): void {
  const stripes = sanitizeStripes(fields);
  if (stripes.fa1) store().cars.set(model, stripes);
  else store().cars.delete(model);
  write();
}

/** Gives the look its model's own stripes, or none: they never follow the player to another car. */
export function applyCarFaixas(look: CarLook): void {
  if (perso2On() || store().cars.size > 0) replaceStripes(look, writeStripes(readStripes(carFaixas(look.model))));
}
