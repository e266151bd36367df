// A link with which the team sees an event before it starts. It works for a day, on the first device that opens it.
import type { BackEnd } from '../../BackEnd';
import { sha256 } from '../../secrets';
import { storedValue, storeValue } from '../../store/storedValues';
import { DAY_MS } from '../../time/calendar';
import { EVENTS, type PlannedEvent } from './eventList';

const NAME = 'event-preview';
const KEY_DIGITS = 24;

interface Preview {
  keyHash: string;
  event: string;
  until: number;
  dev?: string;
}

/** Answers the link's key. It takes the place of the one before. */
export function openPreview({ store, random, clock }: BackEnd, event: PlannedEvent): string {
  const key = random.hex(KEY_DIGITS);
  const preview: Preview = { keyHash: sha256(key), event: event.id, until: clock.now() + DAY_MS };
  storeValue(store, NAME, preview);
  return key;
}

export function previewedEvent({ store, clock }: BackEnd, key: string, dev: string): PlannedEvent | undefined {
  const preview = key ? storedValue<Preview>(store, NAME) : undefined;
  if (preview?.keyHash !== sha256(key) || clock.now() >= preview.until) return undefined;
  if (preview.dev === undefined) storeValue(store, NAME, { ...preview, dev });
  else if (preview.dev !== dev) return undefined;
  return EVENTS.find(({ id }) => id === preview.event);
}
