// The editor of the player's doll, without the game around it.
import '@/shell/page/pageStyles';
import { AccountClient } from '@/account/AccountClient';
import { installWorldBend } from '@/render/bend/installWorldBend';
import { AvatarEditor } from '@/social/avatar/AvatarEditor';
import { AvatarStore } from '@/social/avatar/AvatarStore';
import { sanitizeAvatar } from '@/social/avatar/avatarRecord';
import type { Scene } from '../../scene';

/**
 * How long an opened editor is given before a visit counts as made.
 */
const FRAMES_OPEN = 3;

const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));

/** Collects every GPU context that the page asks for from now on. */
function watchContexts(): Set<WebGLRenderingContext> {
  // The set keeps the contexts from being collected, so a released one is recognised by being
  // lost, not by being gone. A canvas that is asked twice hands out the same context, which counts
  // once.
  const contexts = new Set<WebGLRenderingContext>();
  const { getContext } = HTMLCanvasElement.prototype;
  // Put on the prototype, so it reaches canvases made later by any code of the page. It passes on
  // the receiver, the arguments and the result unchanged, and it stays in place after the count.
  HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, ...args: unknown[]) {
    const context = Reflect.apply(getContext, this, args);
    if (context && 'isContextLost' in context) contexts.add(context);
    return context;
  } as typeof getContext;
  return contexts;
}

/**
 * Leaves the editor open. The plain scene wants it so, while contextsOver pairs each visit with a
 * `leave`.
 */
async function visit(editor: AvatarEditor): Promise<void> {
  editor.open();
  for (let nth = 0; nth < FRAMES_OPEN; nth++) await frame();
}

/**
 * Goes through the editor's own close button, so its usual closing code runs; without such a
 * button on the page nothing happens.
 */
const leave = () => document.getElementById('av-close')?.click();

/** How many GPU contexts so many visits open, and how many live on. */
async function contextsOver(visits: number, editor: AvatarEditor) {
  // Has to be in place before the first visit, or the contexts of that visit would be missed.
  const contexts = watchContexts();
  for (let nth = 0; nth < visits; nth++) {
    await visit(editor);
    leave();
    // One frame apart, so that closing and the next opening do not fall into the same one.
    await frame();
  }
  return { opened: contexts.size, alive: [...contexts].filter((context) => !context.isContextLost()).length };
}

export default {
  about: 'The doll editor: any field of the doll, such as xt=7; visits=10 counts the GPU contexts that they leave',
  reusable: true,
  async show(params) {
    installWorldBend();
    document.getElementById('boot')?.remove();
    for (const element of [document.documentElement, document.body]) element.classList.remove('booting');
    // The scene can be run again on the same page, where the editor of the run before may still be
    // open.
    leave();
    const store = new AvatarStore(new AccountClient());
    // The whole query goes in, `visits` included, and sanitizeAvatar decides what makes a record.
    // Values become numbers, except the letter f: xt=7 gives 7, and b=f stays text.
    const chosen = [...params.query].map(([field, value]) => [field, value === 'f' ? value : Number(value)]);
    // Set before the editor is made, in the place where the account's own record would arrive.
    store.fromServer = sanitizeAvatar(Object.fromEntries(chosen));
    const editor = new AvatarEditor(store);
    const visits = params.number('visits', 0);
    if (visits > 0) return contextsOver(visits, editor);
    await visit(editor);
    return store.fromServer;
  },
} satisfies Scene;
