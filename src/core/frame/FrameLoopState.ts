/** What the frame loop remembers from one refresh of the display to the next. */
import { makeRefreshRateManager } from '@/render/quality/refresh/RefreshRateManager';
import { PERIOD_60_HZ_MS } from './displayPeriod';
import { MeasuredFrame } from './frameAdaptation';
import { FrameGate } from './frameGate';
import { FramePaceState } from './framePacing';

export class FrameLoopState {
  /** What the display calls, once the loop has started. */
  frame: FrameRequestCallback = () => undefined;
  request = 0;
  /** Set while a paused race looks around only now and then, until the next frame is asked for. */
  rest: ReturnType<typeof setTimeout> | undefined;
  /** When something last happened that may change the picture of a race that stands still. */
  stirredAt = 0;
  /** The apps' title has put a still in the place of the scene. */
  bootPaused = false;
  /** When the display last called, and when the last game frame ran. 0 marks a break: no time passes across it. */
  lastRaf = 0;
  lastFrame = 0;
  /** Script time of the last game frame, in ms. */
  lastCpu = 0;
  /** A running estimate of the display's period, in ms. */
  vsync = PERIOD_60_HZ_MS;
  /** This frame's cap in frames a second; 0 for none. */
  cap = 0;
  readonly gate = new FrameGate();
  /** How the frames are paced. */
  readonly rt = new FramePaceState();
  /** The frame as pacing and the governors judge it. */
  readonly adaptFrame = new MeasuredFrame();
  /** Only where the app lets the game choose the display's rate. */
  readonly hz = makeRefreshRateManager();
  /** The page has another size. Sizing the canvas wipes it, so that waits for the frame that paints it again. */
  resizeDue = false;

  /** The canvas's size at the last drawn frame, and when a scene that may rest was last drawn. */
  drawnW = 0;
  drawnH = 0;
  backdropAt = 0;
  /** `?fundo30=0` draws a covered scene as often as any other. */
  readonly limitBackdrop = new URLSearchParams(location.search).get('fundo30') !== '0';
}
