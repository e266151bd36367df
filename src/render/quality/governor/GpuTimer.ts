/** How long the GPU took over each frame. The answers come some frames late, and only where the driver offers them. */
import { SampleList } from './SampleList';

interface TimerExtension {
  TIME_ELAPSED_EXT: number;
  GPU_DISJOINT_EXT: number;
}

const EXTENSION = 'EXT_disjoint_timer_query_webgl2';
const LIMITS = { pending: 4, untaken: 8 } as const;
const NS_PER_MS = 1e6;

export class GpuTimer {
  readonly supported: boolean;
  /** The last time read, in ms; how many were read; and how many were spoiled, by a change of clock speed for one. */
  last = 0;
  count = 0;
  disjoint = 0;
  /** A call failed: timing is off for good. */
  broken = false;

  private ext: TimerExtension | null;
  private lost = false;
  private free: WebGLQuery[] = [];
  /** Ended queries that wait for their result, oldest first. */
  private pending: WebGLQuery[] = [];
  private active: WebGLQuery | null = null;
  private readonly out = new SampleList(LIMITS.untaken);
  private readonly taken = new SampleList(LIMITS.untaken);

  constructor(private readonly gl: WebGL2RenderingContext) {
    this.ext = 'beginQuery' in gl ? gl.getExtension(EXTENSION) : null;
    this.supported = this.ext !== null;
    if (!this.supported) return;
    gl.canvas.addEventListener('webglcontextlost', () => this.reset(true));
    gl.canvas.addEventListener('webglcontextrestored', () => this.reset(false));
  }

  begin(): void {
    const { gl, ext } = this;
    if (!ext || this.broken || this.active || this.lost) return;
    try {
      this.poll(ext);
      if (this.pending.length >= LIMITS.pending) return;
      const query = this.free.pop() ?? gl.createQuery();
      gl.beginQuery(ext.TIME_ELAPSED_EXT, query);
      this.active = query;
    } catch {
      this.broken = true;
    }
  }

  end(): void {
    const { gl, ext, active } = this;
    if (!ext || !active) return;
    this.active = null;
    try {
      gl.endQuery(ext.TIME_ELAPSED_EXT);
      this.pending.push(active);
    } catch {
      this.broken = true;
    }
  }

  /** The times that have arrived since the last call, in a list that the next call reuses. */
  take(): SampleList {
    return this.taken.takeFrom(this.out);
  }

  private poll(ext: TimerExtension): void {
    const { gl, pending, free } = this;
    const disturbed: boolean = gl.getParameter(ext.GPU_DISJOINT_EXT);
    while (pending.length > 0 && gl.getQueryParameter(pending[0], gl.QUERY_RESULT_AVAILABLE)) {
      const ms = gl.getQueryParameter(pending[0], gl.QUERY_RESULT) / NS_PER_MS;
      free.push(pending[0]);
      pending.shift();
      if (disturbed) this.disjoint++;
      else this.keep(ms);
    }
    if (disturbed) free.push(...pending.splice(0));
  }

  private keep(ms: number): void {
    this.last = ms;
    this.count++;
    this.out.add(ms);
  }

  /** Queries and the extension die with their context. */
  private reset(lost: boolean): void {
    this.lost = lost;
    this.free = [];
    this.pending = [];
    this.active = null;
    if (!lost) this.ext = this.gl.getExtension(EXTENSION);
  }
}
