/**
 * The replay file. Players pass these files on, so whatever one holds is checked here; a file that cannot be played is
 * answered with the reason, never with an exception.
 */
import { asRecord, isFiniteNumber, isOneOf, isRecord, type RawRecord, textOr } from '@/base/fields';
import { ByteReader, ByteWriter } from './byteStream';
import { OWN, SCALE } from './replayFields';
import { type ColumnCode, readTrack, type TrackColumns, writeTrack } from './replayTracks';
import {
  REPLAY_FORMAT,
  REPLAY_MODES,
  REPLAY_WORLD,
  type ReplayData,
  type ReplayFault,
  type ReplayHeader,
  type ReplayPlayerEntry,
} from './replayTypes';

/** Column by column: how it is coded. `replayFields.ts` tells what stands in it. */
const CODES = {
  me: [2, 2, 1, 1, 1, 1, 1, 2, 1],
  remote: [2, 2, 1, 2, 1, 1],
  events: [1, 1, 1, 1, 1],
} as const satisfies Record<string, readonly ColumnCode[]>;

export type Decoded = { ok: true; data: ReplayData } | { ok: false; why: ReplayFault };

const MAGIC = [0x43, 0x56, 0x52, 0x50];
/**
 * Four bytes of `MAGIC`, two of the format with the low one first, and one for the coding: 0 is
 * plain, 1 is deflated. The body follows.
 */
const HEAD_BYTES = 7;
const MOST = {
  header: 1 << 20,
  unpacked: 32 << 20,
  remotes: 64,
  players: 32,
  name: 24,
  game: 20,
  owned: 400,
  /** The latest moment that a date can name. */
  at: 8.64e15,
  /** Roads are generated from their start, so that a far one would take for ever. */
  roadM: 1e6,
} as const;
/**
 * The recorder keeps to the same minimum: `recordedData` answers null below two rows.
 */
const FEWEST_ROWS = 2;

/**
 * Carries the reason up to `decodeReplay`, which tells it from other errors by the class.
 */
class Refused extends Error {
  constructor(readonly why: ReplayFault) {
    super(why);
  }
}

/**
 * TypeScript narrows nothing after a call of this, so `readBody` tests the header for null with an
 * `if` of its own.
 */
function require(holds: boolean, why: ReplayFault = 'invalid'): void {
  if (!holds) throw new Refused(why);
}

const canZip = (): boolean => 'CompressionStream' in globalThis && 'DecompressionStream' in globalThis;

/**
 * The order of the body is fixed here, and `readBody` has to follow it step by step: the header's
 * length, its JSON, the player's track, the number of other cars, an id and a track for each, the
 * events. Nothing is checked on the way out.
 */
export async function encodeReplay({ header, me, remotes, events }: ReplayData, compress = true) {
  const body = new ByteWriter();
  const text = new TextEncoder().encode(JSON.stringify(header));
  body.u32(text.length);
  body.bytes(text);
  writeTrack(body, me, CODES.me);
  body.uv(remotes.length);
  for (const { id, track } of remotes) {
    body.uv(id);
    writeTrack(body, track, CODES.remote);
  }
  writeTrack(body, events, CODES.events);

  // Without the streams the file is written plain even when `compress` is true, and its last head
  // byte says so.
  const zipped = compress && canZip();
  const file = new ByteWriter();
  // A byte array keeps the low eight bits of what is put into it, so `header.fmt` needs no mask:
  // format 1 becomes 1, 0.
  for (const byte of [...MAGIC, header.fmt, header.fmt >> 8, Number(zipped)]) file.byte(byte);
  file.bytes(zipped ? await piped(body.out(), new CompressionStream('deflate-raw')) : body.out());
  return file.out();
}

export async function decodeReplay(file: Uint8Array<ArrayBuffer>): Promise<Decoded> {
  try {
    // The `await` has to stand inside the `try`, or a rejected `unpacked` would escape. Errors
    // without a reason, such as a read past the end or broken JSON, become 'invalid'.
    return { ok: true, data: readBody(new ByteReader(await unpacked(file))) };
  } catch (error) {
    return { ok: false, why: error instanceof Refused ? error.why : 'invalid' };
  }
}

async function unpacked(file: Uint8Array<ArrayBuffer>): Promise<Uint8Array> {
  // This comes before the version, so that a foreign file is 'invalid' and not 'newer'. Seven
  // bytes are still too few, as they leave no body.
  require(file.length > HEAD_BYTES && MAGIC.every((byte, index) => file[index] === byte));
  const version = file[4] + 256 * file[5];
  require(version <= REPLAY_FORMAT, 'newer');
  require(version >= REPLAY_FORMAT, 'older');
  const [coding] = file.subarray(HEAD_BYTES - 1);
  const body = file.subarray(HEAD_BYTES);
  require(coding <= 1);
  if (coding === 0) return body;
  require(canZip(), 'nozip');
  return piped(body, new DecompressionStream('deflate-raw'), MOST.unpacked);
}

/** Stops as soon as more comes out than is allowed: a few kilobytes can unpack to gigabytes. */
async function piped(input: Uint8Array<ArrayBuffer>, zip: GenericTransformStream, most = Infinity) {
  const output = new ByteWriter();
  const reader: ReadableStreamDefaultReader<Uint8Array> = new Blob([input]).stream().pipeThrough(zip).getReader();
  let length = 0;
  for (let part = await reader.read(); !part.done; part = await reader.read()) {
    length += part.value.length;
    // Counted before the part is added, so the output never holds more than `most`.
    if (length > most) {
      void reader.cancel();
      throw new Refused('invalid');
    }
    output.bytes(part.value);
  }
  return output.out();
}

function readBody(reader: ByteReader): ReplayData {
  const headerBytes = reader.u32();
  require(headerBytes <= MOST.header);
  const header = sanitizeReplayHeader(JSON.parse(new TextDecoder().decode(reader.bytes(headerBytes))));
  if (!header) throw new Refused('invalid');
  // This is settled before any track is read, so that a file of another world gets its own reason.
  // A header without a world counts as 0.
  require(header.world <= REPLAY_WORLD, 'newer');
  require(header.world >= REPLAY_WORLD, 'world');

  const me = readTrack(reader, CODES.me);
  const remoteCount = reader.uv();
  // Checked before the array is made, since a damaged count could be huge.
  require(remoteCount <= MOST.remotes);
  const remotes = Array.from({ length: remoteCount }, () => ({
    id: reader.uv(),
    track: readTrack(reader, CODES.remote),
  }));
  const events = readTrack(reader, CODES.events);
  require(me.n >= FEWEST_ROWS && [me, ...remotes.map(({ track }) => track)].every(staysOnRoad));
  return { header, me, remotes, events };
}

/**
 * Stored distances are in hundredths, so the limit is 100,000,000 either way: 1,000,001 m is
 * stored as 100,000,100 and refused. An empty track passes.
 */
function staysOnRoad({ cols }: TrackColumns): boolean {
  // The distance has the same column in everybody's track.
  return cols[OWN.d].every((d) => Math.abs(d) <= MOST.roadM * SCALE.distance);
}

const numberOr = (value: unknown, fallback: number): number => (isFiniteNumber(value) ? value : fallback);
const flagOf = (value: unknown): 0 | 1 => (value ? 1 : 0);

/** Null when nothing can be made of it. */
export function sanitizeReplayHeader(parsed: unknown): ReplayHeader | null {
  if (!isRecord(parsed)) return null;
  const raw = asRecord(parsed);
  const { mode, players } = raw;
  const at = numberOr(raw.at, 0);
  const wdo = numberOr(raw.wdo, 0);
  // These three refuse the whole header, while other numbers that are missing fall back to a
  // default.
  if (!isOneOf(mode, REPLAY_MODES) || Math.abs(at) > MOST.at || Math.abs(wdo) > MOST.roadM) return null;
  const result = asRecord(raw.result);
  return {
    fmt: numberOr(raw.fmt, 0),
    world: numberOr(raw.world, 0),
    game: textOr(raw.game, MOST.game, ''),
    at,
    mode,
    ...(raw.cl ? { cl: 1 } : null),
    seed: numberOr(raw.seed, 0) >>> 0,
    biomes: Boolean(raw.biomes),
    tk: flagOf(raw.tk),
    bm: numberOr(raw.bm, 0),
    rf: flagOf(raw.rf),
    rr: flagOf(raw.rr),
    goal: numberOr(raw.goal, 5000),
    wdo,
    me: numberOr(raw.me, 0),
    players: Array.isArray(players) ? players.slice(0, MOST.players).map((entry) => readPlayer(asRecord(entry))) : [],
    dur: numberOr(raw.dur, 0),
    result: { place: numberOr(result.place, 0), of: numberOr(result.of, 0), won: Boolean(result.won) },
  };
}

function readPlayer({ id, name, look, slot, vip, owned }: RawRecord): ReplayPlayerEntry {
  // The filter goes before the cut, so only strings count towards the limit. An empty list stays
  // an empty list; anything but a list leaves the key out.
  const items = Array.isArray(owned) && owned.filter((item) => typeof item === 'string').slice(0, MOST.owned);
  return {
    id: numberOr(id, 0),
    name: textOr(name, MOST.name, ''),
    look: look ?? null,
    slot: numberOr(slot, 0),
    ...(vip ? { vip: true } : null),
    ...(items ? { owned: items } : null),
  };
}
