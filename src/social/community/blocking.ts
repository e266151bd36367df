/** Players whom this one does not want to read. Their lines go at once; the server keeps the list. */
import { registerTexts, tr } from '@/shell/text/texts';
import { chatFetch } from '../chat/chatFetch';
import type { CommunityUi } from './CommunityUi';
import { syncChannels } from './channels/channelSet';
import { takeSettings } from './communityState';
import { leaveDm } from './conversations';
import { paintPeek } from './menu/chatPeek';

registerTexts({
  'soc.cm.blocked': '{nome} bloqueado. Você não vê mais as mensagens dele.',
  'soc.cm.unblocked': '{nome} desbloqueado.',
  'soc.cm.failNow': 'Não deu agora.',
});

/**
 * Answers what went wrong; empty when it is done.
 * @param isQuiet no word when it works
 */
export async function blockAct(
  ui: CommunityUi,
  name: string,
  act: 'block' | 'unblock',
  { isQuiet = false } = {},
): Promise<string> {
  const { player, game } = ui;
  const key = name.toLowerCase();
  if (!key || !player.name) return tr('soc.cm.failNow');
  const blocks = new Set(player.blocks);
  if (act === 'block') blocks.add(key);
  else blocks.delete(key);
  player.blocks = blocks;
  for (const { conn } of player.channels.values()) conn.send({ t: act, name: key });
  if (ui.isShown(ui.curCh)) ui.panel?.messages.drawList();

  const reply = await chatFetch(game.account, 'POST /api/chat', { act, name });
  const fault = reply.ok ? '' : reply.error || tr('soc.cm.failNow');
  if (ui.player !== player) return fault;
  if (reply.ok) takeSettings(player, reply.chat);
  const done = tr(act === 'block' ? 'soc.cm.blocked' : 'soc.cm.unblocked', { nome: name });
  if (fault) ui.panel?.say(fault, 'bad');
  else if (!isQuiet) ui.panel?.say(done);

  if (act === 'unblock') readAnew(ui);
  else if (player.dms.peer?.name.toLowerCase() === key) leaveDm(ui);
  else player.dms.askedAt = -Infinity;
  paintPeek(ui);
  ui.panel?.messages.followSettings();
  return fault;
}

/** The history comes again, with the lines of whoever is welcome now. */
function readAnew(ui: CommunityUi): void {
  for (const { conn } of ui.player.channels.values()) conn.reset();
  syncChannels(ui);
}
