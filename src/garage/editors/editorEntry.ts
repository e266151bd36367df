/** The option in "Extras" that opens an editor. The editor itself is downloaded at the first press. */
import { within } from '@/base/dom/elements';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { tr } from '@/shell/text/texts';
import { signInPending } from '../look/shownLook';
import { optionBlock } from '../panel/choices/optionBlocks';
import type { GaragePanel } from '../panel/GaragePanel';
import { dropTryOn } from '../preview/tryOn';
import './editorEntry.lazy.css';

export interface Editor {
  open(): void;
}

interface EditorEntry {
  /** The ids of its elements begin with this. */
  readonly name: string;
  readonly title: string;
  readonly picture: Markup;
  readonly heading: HtmlValue;
  readonly text: string;
  readonly action: string;
  readonly hint?: string;
  load(): Promise<Editor>;
}

export function editorEntry(panel: GaragePanel, entry: EditorEntry): HTMLElement {
  const { name, picture, heading, text, action, hint } = entry;
  const root = optionBlock(
    entry.title,
    html`<button type="button" class="editor-entry" id="${name}-edit">${picture}
        <span><b>${heading}</b><small>${text}</small></span><span class="btn">${action}</span></button>
      ${hint && html`<p class="opt-hint">${hint}</p>`}`,
  );
  root.id = `${name}-opt`;
  within(root, 'em').id = `${name}-state`;

  const button = within(root, 'button');
  let loading: Promise<Editor | null> | null = null;
  button.addEventListener('click', async () => {
    loading ??= entry.load().catch(() => null);
    const editor = await loading;
    if (!editor) loading = null;
    // The player may have gone elsewhere meanwhile, or a second press has opened it.
    if (button.offsetParent === null) return;
    // Until the account has answered, an editor would take all that is on the car for locked.
    if (!editor || signInPending(panel.game)) return panel.say(tr('conta.noServer'), 'warn');
    dropTryOn(panel.game);
    editor.open();
  });
  return root;
}
