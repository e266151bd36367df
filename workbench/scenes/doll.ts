// The editor of the player's doll, without the game around it.
import '@/shell/page/pageStyles';
import { AccountClient } from '@/account/AccountClient';
import { elById } from '@/base/dom/elements';
import { installWorldBend } from '@/render/bend/installWorldBend';
import { AvatarEditor } from '@/social/avatar/AvatarEditor';
import { AvatarStore } from '@/social/avatar/AvatarStore';
import { sanitizeAvatar } from '@/social/avatar/avatarRecord';
import type { Scene } from '../scene';

const FRAMES_OPEN = 3;

const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));

/** Collects every GPU context that the page asks for from now on. */
function watchContexts(): Set<WebGLRenderingContext> {
  const contexts = new Set<WebGLRenderingContext>();
  // The original method is taken before the prototype is changed, because the replacement still
  // has to call it.
  const { getContext } = HTMLCanvasElement.prototype;
  // An ordinary function, not an arrow, since the canvas arrives as this. The replacement stays on
  // the prototype for the rest of the page's life.
  HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, ...args: unknown[]) {
    const context = Reflect.apply(getContext, this, args);
    // Contexts without isContextLost are passed over. A canvas returns the same context when asked
    // again, and the set counts it once.
    if (context && 'isContextLost' in context) contexts.add(context);
    return context;
  } as typeof getContext;
  return contexts;
}

export default {
  about: 'The doll editor: any field of the doll, such as xt=7; visits (opens it so often, and counts what is left)',
  async show(params) {
    installWorldBend();
    const store = new AvatarStore(new AccountClient());
    // Each query field is offered as a field of the doll, as a number unless its value is f, so
    // xt=7 becomes the number 7. Fields meant for the scene, such as visits, go in as well, and
    // sanitizeAvatar receives them all.
    const chosen = [...params.query].map(([field, value]) => [field, value === 'f' ? value : Number(value)]);
    store.fromServer = sanitizeAvatar(Object.fromEntries(chosen));
    const editor = new AvatarEditor(store);
    // Has to come before the first opening, or contexts made by it would be missing from the
    // count.
    const contexts = watchContexts();
    for (let visit = 0; visit < params.number('visits', 0); visit++) {
      editor.open();
      for (let nth = 0; nth < FRAMES_OPEN; nth++) await frame();
      elById('av-close').click();
      await frame();
    }
    const alive = [...contexts].filter((context) => !context.isContextLost()).length;
    const report = { opened: contexts.size, alive, editors: document.querySelectorAll('#avatar-editor').length };
    // When the visits have made contexts, the counts are the result and the editor stays closed.
    // Otherwise it is opened once more, for a picture.
    if (report.opened > 0) return report;
    editor.open();
    elById('av-body').scrollTop = params.number('scroll', 0);
    for (let nth = 0; nth < FRAMES_OPEN; nth++) await frame();
    return report;
  },
} satisfies Scene;
