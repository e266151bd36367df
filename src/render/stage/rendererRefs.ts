/**
 * A renderer listens for the disposal of everything that it uploads. Shared resources outlive a stage's renderer and
 * would keep it in memory through those listeners, so they are noted here and taken off when it goes.
 */
import { EventDispatcher, type WebGLRenderer } from 'three';

type Dispatcher = EventDispatcher<Record<string, object>>;
type Listener = Parameters<Dispatcher['addEventListener']>[1];
type Registration = readonly [target: Dispatcher, listener: Listener];

const UPLOADING_OPERATIONS = [
  'render',
  'compile',
  'compileAsync',
  'initTexture',
  'initRenderTarget',
  'setRenderTarget',
  'copyFramebufferToTexture',
  'copyTextureToTexture',
  'readRenderTargetPixels',
] as const satisfies readonly (keyof WebGLRenderer)[];

/** The list of the renderer whose operation is running. */
let capture: Registration[] | undefined;
let watching = false;

function watchRegistrations(): void {
  if (watching) return;
  watching = true;
  const dispatcher: Dispatcher = EventDispatcher.prototype;
  const { addEventListener } = dispatcher;
  dispatcher.addEventListener = function (this: Dispatcher, type: string, listener: Listener) {
    if (type === 'dispose') capture?.push([this, listener]);
    addEventListener.call(this, type, listener);
  } as Dispatcher['addEventListener'];
}

interface RendererRefs {
  release(): void;
  /** Frees what this renderer has uploaded for them, and leaves them to the others who draw them. */
  forget(resources: readonly Dispatcher[]): void;
}

export function trackRendererRefs(renderer: Partial<WebGLRenderer>): RendererRefs {
  const registrations: Registration[] = [];
  watchRegistrations();
  for (const name of UPLOADING_OPERATIONS) {
    const operation = renderer[name];
    if (!operation) continue;
    Reflect.set(renderer, name, (...args: unknown[]) => {
      const outer = capture;
      capture = registrations;
      try {
        return Reflect.apply(operation, renderer, args);
      } finally {
        capture = outer;
      }
    });
  }
  return {
    release() {
      for (const [target, listener] of registrations.splice(0)) target.removeEventListener('dispose', listener);
    },
    forget(resources) {
      const unwanted = new Set(resources);
      for (const registration of registrations.splice(0)) {
        const [target, listener] = registration;
        if (!unwanted.has(target)) registrations.push(registration);
        else if (target.hasEventListener('dispose', listener)) listener({ type: 'dispose', target });
      }
    },
  };
}
