/** Stripes belong to a model, not to the current look: this keeps those of each of the player's cars on the device. */
import { asRecord, isRecord } from '@/base/fields';
import { once } from '@/base/loading/once';
import { readRecord, writeJson } from '@/base/storage';
import type { CarLook, StripeFields } from '@/cars/look/carLook';
import { readStripes, replaceStripes, sanitizeStripes, writeStripes } from '@/cars/look/stripes';
import { switchOn } from '@/shell/launch/launchSwitches';

const STORE_KEY = 'corvena.faixas';
const MAX_CARS = 80;
const MODEL_ID = /^[a-z0-9_]{1,24}$/;

interface FaixasStore {
  /** Whose stripes they are, in lower case. */
  owner: string;
  cars: Map<string, StripeFields>;
  /** The models whose last change the server has not answered. */
  unsent: Set<string>;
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
  const { u, cars, unsent } = readRecord(STORE_KEY);
  if (typeof u !== 'string' || !isRecord(cars)) return { owner: '', cars: new Map(), unsent: new Set() };
  const models = Array.isArray(unsent) ? unsent.slice(0, MAX_CARS).map(String) : [];
  return { owner: u, cars: readCars(cars), unsent: new Set(models.filter((model) => MODEL_ID.test(model))) };
});

function write(): void {
  const { owner, cars, unsent } = store();
  writeJson(STORE_KEY, { u: owner, cars: Object.fromEntries(cars), unsent: unsent.size > 0 ? [...unsent] : undefined });
}

/** The server's copy takes the place of the device's, but for the cars that it has not been told about. */
export function faixasFromServer(name: string, cars: unknown): void {
  const owner = name.toLowerCase();
  if (owner !== store().owner) store().unsent.clear();
  const kept = unsentFaixas().map((model) => [model, carFaixas(model)] as const);
  Object.assign(store(), { owner, cars: readCars(cars) });
  for (const [model, stripes] of kept) setCarFaixas(model, stripes);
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

export function unsentFaixas(): string[] {
  return [...store().unsent];
}

export function markFaixasUnsent(model: string, unsent: boolean): void {
  if (unsent) store().unsent.add(model);
  else store().unsent.delete(model);
  write();
}

/** Gives the look its model's own stripes, or none: they never follow the player to another car. */
export function applyCarFaixas(look: CarLook): void {
  if (switchOn('perso2') || store().cars.size > 0)
    replaceStripes(look, writeStripes(readStripes(carFaixas(look.model))));
}
