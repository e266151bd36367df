/** Calling others through the chat: into the player's party, their queue, or, as a convoy, to whoever wants to come. */
import { sleep } from '@/base/frames';
import { registerTexts, tr } from '@/shell/text/texts';
import type { ChatClientFrame } from '../../../server/social/chat/chatFrames';
import type { CallAnswer } from './CommunityPlayer';
import type { CommunityUi } from './CommunityUi';
import { syncChannels } from './channels/channelSet';
import { currentParty } from './currentParty';

registerTexts({
  'soc.cm.needParty': 'Crie um grupo primeiro: toque em Grupo no menu e depois chame a galera por aqui.',
  'soc.cm.noConnRetry': 'Sem conexão com o chat. Tentando de novo…',
  'soc.cm.qLogin': 'Entre com sua conta para chamar no Global.',
  'soc.cm.noConn': 'Sem conexão com o chat. Tente de novo.',
  'soc.cm.noReply': 'Sem resposta do servidor. Tente de novo.',
});

type Call = Extract<ChatClientFrame, { t: 'queue' | 'comboio' }>;
export type QueueCall = Omit<Extract<Call, { t: 'queue' }>, 't' | 'cid'>;
export type ConvoyCall = Omit<Extract<Call, { t: 'comboio' }>, 't' | 'cid'>;

const MS = { queueAnswer: 6000, convoyAnswer: 12_000, betweenTries: 500 } as const;
/** The menu has only just come back, and its channels are still opening. */
const CONVOY_TRIES = 13;

/** From the composer, into the channel that is open. */
export function callParty(ui: CommunityUi): void {
  const party = currentParty(ui.game);
  if (!party) {
    ui.panel?.say(tr('soc.cm.needParty'), 'bad');
    return;
  }
  const { code, max: size } = party;
  const isSent = ui.channel?.conn.send({ t: 'party', code, mode: '', size, cid: `p${Date.now()}` });
  if (!isSent) ui.panel?.say(tr('soc.cm.noConnRetry'), 'bad');
}

export async function callQueue(ui: CommunityUi, call: QueueCall): Promise<CallAnswer> {
  const { player } = ui;
  const answer = await callOut(ui, { t: 'queue', ...call, cid: `q${Date.now()}` }, 0, MS.queueAnswer);
  if (answer.ok) player.queueCardId = answer.id;
  return answer;
}

/** The player no longer searches. */
export function endQueueCall({ player }: CommunityUi): void {
  const { queueCardId: id, channels } = player;
  player.queueCardId = '';
  if (id) channels.get('global')?.conn.send({ t: 'qdone', id });
}

export function callConvoy(ui: CommunityUi, call: ConvoyCall): Promise<CallAnswer> {
  return callOut(ui, { t: 'comboio', ...call, cid: `c${Date.now()}` }, CONVOY_TRIES, MS.convoyAnswer);
}

/** Always answers: with the server's word, or with why there is none. */
async function callOut(ui: CommunityUi, call: Call, tries: number, patienceMs: number): Promise<CallAnswer> {
  const { player } = ui;
  if (!player.name || !ui.game.account.token) return { ok: false, error: tr('soc.cm.qLogin') };
  syncChannels(ui);
  return new Promise((resolve) => {
    // Whoever comes first removes it, and the others find nothing.
    player.calls.set(call.cid, resolve);
    const settle = (error: string) => {
      if (player.calls.delete(call.cid)) resolve({ ok: false, error });
    };
    setTimeout(settle, patienceMs, tr('soc.cm.noReply'));
    void sendWhenOpen(ui, call, tries).then((isSent) => isSent || settle(tr('soc.cm.noConn')));
  });
}

async function sendWhenOpen({ player }: CommunityUi, call: Call, tries: number): Promise<boolean> {
  const isSent = () => player.channels.get('global')?.conn.send(call) === true;
  for (let left = tries; !isSent(); left--) {
    if (left === 0) return false;
    await sleep(MS.betweenTries);
  }
  return true;
}
