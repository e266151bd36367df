// Turns the test's process into the game's page: happy-dom with the real markup, canvases that paint nothing, no
// sound, and a `fetch` that never leaves the process. Only these edges are made up, so no feature needs a fake.
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { DOMMatrix, ImageData, Path2D } from '@napi-rs/canvas';
import { GlobalWindow } from 'happy-dom';
import { Sprite } from 'three';
import { installIdleGpu } from '../../../scripts/browser/idleGpu';
import { ROOT } from '../../../scripts/projectFiles';
import { installPage } from './page';

const view = { width: 1280, height: 720 };
/** Node has these too, but the page's elements know only their own. The rest of Node's stay, for the back end. */
const PAGE_OWNS = new Set('Event EventTarget CustomEvent MessageEvent FormData navigator localStorage'.split(' '));
const BACK_END_PATH = /^\/(api\/|ping\b)/;
const GLYPH_PX = 10;

type Answer = (request: Request) => Response | Promise<Response>;

export function installHeadlessPage(url: string, backEnd: Answer): void {
  adoptWindow(url);
  quietenToggles();
  quietenAnimations();
  installPage();
  Object.defineProperties(document.getElementById('app'), {
    clientWidth: { get: () => view.width },
    clientHeight: { get: () => view.height },
  });
  Object.assign(HTMLCanvasElement.prototype, { getContext: idleBrush });
  installIdleGpu();
  Object.assign(globalThis, { DOMMatrix, ImageData, Path2D, fetch: localFetch(backEnd) });
}

/** Lets go of the game, for the next one in this process. All sprites share a geometry, which knows each renderer. */
export async function leaveHeadlessPage(): Promise<void> {
  await Reflect.get(globalThis, 'happyDOM').close();
  Reflect.deleteProperty(performance, 'now');
  new Sprite().geometry.dispose();
}

/** As when a phone is turned. */
export function resizeHeadlessPage(width: number, height: number): void {
  Object.assign(view, { width, height });
  Object.assign(globalThis, { innerWidth: width, innerHeight: height });
  Reflect.get(globalThis, 'happyDOM').setViewport(view);
}

function adoptWindow(url: string): void {
  const page = new GlobalWindow({ url, ...view, settings: { disableCSSFileLoading: true } });
  const names = new Set<string>();
  for (let owner = page; owner !== Object.prototype; owner = Object.getPrototypeOf(owner)) {
    for (const name of Object.getOwnPropertyNames(owner)) names.add(name);
  }
  for (const name of names) {
    if (name in globalThis && !PAGE_OWNS.has(name)) continue;
    const member = Reflect.get(page, name);
    const bound = typeof member === 'function' && /^[a-z]/.test(name) ? member.bind(page) : member;
    const value = member === page ? globalThis : bound;
    Object.defineProperty(globalThis, name, { value, writable: true, configurable: true });
  }
}

/** In a browser a toggle that changes nothing is no mutation. Here it would wake its own observer for ever. */
function quietenToggles(): void {
  const classLists: DOMTokenList = Object.getPrototypeOf(document.body.classList);
  const { toggle } = classLists;
  classLists.toggle = function (token, force) {
    return force === this.contains(token) ? force : toggle.call(this, token, force);
  };
}

/** In a browser nobody has to listen when an animation is cancelled. Here it would count as an error that nobody caught. */
function quietenAnimations(): void {
  const { play } = Animation.prototype;
  Animation.prototype.play = function () {
    play.call(this);
    this.finished.catch(() => {});
  };
}

/** A 2D context that takes every stroke and keeps none. */
function idleBrush(this: HTMLCanvasElement): object {
  const blank = (width: number, height: number) => new ImageData(Math.max(1, width), Math.max(1, height));
  const anyResult = { addColorStop() {}, setTransform() {} };
  const anyStroke = () => anyResult;
  const known = {
    canvas: this,
    font: '10px sans-serif',
    globalAlpha: 1,
    createImageData: blank,
    getImageData: (_x: number, _y: number, width: number, height: number) => blank(width, height),
    getTransform: () => new DOMMatrix(),
    measureText: (text: string) => ({
      width: text.length * GLYPH_PX,
      actualBoundingBoxAscent: GLYPH_PX,
      actualBoundingBoxDescent: 0,
    }),
  };
  return new Proxy(known, { get: (brush, name) => Reflect.get(brush, name) ?? anyStroke });
}

function localFetch(backEnd: Answer): typeof fetch {
  return async (input, init) => {
    const url = new URL(input instanceof Request ? input.url : input, location.href);
    if (BACK_END_PATH.test(url.pathname)) return backEnd(new Request(input instanceof Request ? input : url, init));
    const file = url.protocol === 'file:' ? fileURLToPath(url) : servedFile(url.pathname);
    return file ? new Response(readFileSync(file)) : new Response(null, { status: 404 });
  };
}

function servedFile(path: string): string | undefined {
  return [join(ROOT, 'public', path), join(ROOT, path)].find((file) => existsSync(file));
}
