/** Where the cards of the chat lead: into the caller's party, queue or convoy. The panel closes on the way. */
import { joinConvoy, joinGroup } from '@/group/squad/squadLobbyFlow';
import { joinQueue } from '@/online/queue/queueEntry';
import type { ChatMessage } from '../../chat/chatRecords';
import type { CommunityUi } from '../CommunityUi';

export function followCall(ui: CommunityUi, { id, p, fq, cb }: ChatMessage): void {
  ui.close();
  if (p) joinGroup(ui.game, p.code);
  else if (fq) joinQueue(ui.game, fq.mode, fq.size);
  else if (cb) joinConvoy(ui.game, id);
}
