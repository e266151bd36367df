/**
 * The only door to the device's local storage. Storage may be missing, blocked, full or hold anything at all, so
 * nothing here throws, and what is read comes back as `unknown` for the caller to parse (see `fields.ts`).
 */
import { asRecord, type RawRecord } from './fields';

const ID_LIST_MAX = 200;

/** The stored text, or null when there is none or storage is blocked. */
export function readText(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

/** Tells "nothing is stored" from "storage is blocked". */
export function isReadable(key: string): boolean {
  try {
    localStorage.getItem(key);
    return true;
  } catch {
    return false;
  }
}

/** Answers whether the text was stored. */
export function writeText(key: string, text: string): boolean {
  try {
    localStorage.setItem(key, text);
    return true;
  } catch {
    return false;
  }
}

export function removeKey(key: string): void {
  try {
    localStorage.removeItem(key);
  } catch {
    // Blocked storage holds nothing to remove.
  }
}

/** Like `readText`, for what lasts through a reload but not past the tab or the app's launch. */
export function readSessionText(key: string): string | null {
  try {
    return sessionStorage.getItem(key);
  } catch {
    return null;
  }
}

export function writeSessionText(key: string, text: string): boolean {
  try {
    sessionStorage.setItem(key, text);
    return true;
  } catch {
    return false;
  }
}

export function removeSessionKey(key: string): void {
  try {
    sessionStorage.removeItem(key);
  } catch {
    // Blocked storage holds nothing to remove.
  }
}

function parsed(text: string | null): unknown {
  try {
    return JSON.parse(text ?? 'null');
  } catch {
    return null;
  }
}

/** The stored JSON value, or null when there is none or it does not parse. */
export function readJson(key: string): unknown {
  return parsed(readText(key));
}

/** Parsed JSON from the session's storage. */
export function readSessionJson(key: string): unknown {
  return parsed(readSessionText(key));
}

/** The stored JSON object; an empty record for anything else. */
export function readRecord(key: string): RawRecord {
  return asRecord(readJson(key));
}

/** Answers whether the value was stored. */
export function writeJson(key: string, value: unknown): boolean {
  return writeText(key, JSON.stringify(value));
}

/** The texts of a stored list, such as the ids of notices already seen. */
export function readIdList(key: string): string[] {
  const stored = readJson(key);
  return Array.isArray(stored) ? stored.filter((id) => typeof id === 'string') : [];
}

/** Stores the last 200 ids, so that such a list cannot grow without end. */
export function writeIdList(key: string, ids: Iterable<string>): boolean {
  return writeJson(key, [...ids].slice(-ID_LIST_MAX));
}
