/** What one chunk of a fork holds. Chunks with equal records share a template, so the record is also its key. */
import { forkHash } from '@/base/hashes';
import { CHUNK_LENGTH, type Side } from '@/track/routeModel';
import { FORK_TUNING, type ForkPlanner } from './ForkPlanner';

const VARIANTS = 3;

export interface ForkChunk {
  /** Two chunks of approach markings, then the split road. */
  role: 'ap0' | 'ap1' | 'nose' | 'ramp' | 'hold' | 'tail';
  /** The side that runs through the tunnel here, and the side that runs through the wood; 0 for neither. */
  tun: Side | 0;
  mata: Side | 0;
  /** The tunnel begins (1) or ends (2) in this chunk. */
  mouth: 0 | 1 | 2;
  /** The width of the road's shoulder here, in metres. */
  sh: number;
  even: boolean;
  variant: number;
  low: boolean;
  /** On a ramp, the number of chunks between this one and the fork's nearer end; else −1. */
  rj: number;
  /** The ramp is the closing one. */
  rc: boolean;
}

export function forkChunkOf(planner: ForkPlanner, index: number, low: boolean): ForkChunk | null {
  planner.update();
  const fork = planner.ofChunk(index);
  if (!fork) return null;
  const { rampChunks } = FORK_TUNING;
  const fromNose = index - fork.c0;
  const toTail = fork.n - 1 - fromNose;
  const role = roleOf(fromNose, toTail);
  const tun = role === 'hold' && fork.kind === 'tunel' ? fork.busy : 0;
  const mouth = fromNose === rampChunks ? 1 : toTail === rampChunks ? 2 : 0;
  return {
    role,
    tun,
    mata: fromNose >= 0 && fork.kind === 'mata' ? fork.busy : 0,
    mouth: tun ? mouth : 0,
    sh: planner.route.shoulderAt((index + 0.5) * CHUNK_LENGTH, 1),
    even: index % 2 === 0,
    variant: forkHash(index) % VARIANTS,
    low,
    rj: fromNose < 0 || role === 'hold' ? -1 : Math.min(fromNose, toTail),
    rc: toTail < rampChunks,
  };
}

function roleOf(fromNose: number, toTail: number): ForkChunk['role'] {
  if (fromNose < 0) return fromNose === -1 ? 'ap1' : 'ap0';
  if (fromNose === 0) return 'nose';
  if (toTail === 0) return 'tail';
  return Math.min(fromNose, toTail) < FORK_TUNING.rampChunks ? 'ramp' : 'hold';
}

export function forkChunkKey({ role, tun, mata, mouth, sh, even, variant, low, rj, rc }: ForkChunk): string {
  return ['f', role, tun, mata, mouth, sh, Number(even), variant, Number(low), rj, Number(rc)].join('|');
}
