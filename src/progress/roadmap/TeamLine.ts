/**
 * The player's line to the team: reports go out, and what became of them comes back. Whoever has no account, or whose
 * session has ended, may write too; but then nobody can be answered, and no pictures go along.
 */
import type { AccountClient } from '@/account/AccountClient';
import type { BodyOf } from '@/account/accountUser';
import { call, SESSION_OVER } from '@/account/client/serverCall';
import { guestName } from '@/account/guestName';
import { blobToBase64, type ShotImage } from '@/shell/bugShot/imageFile';
import { registerTexts, tr } from '@/shell/text/texts';
import type { OwnReport } from './roadmapLists';

registerTexts({
  'roadmap.sendingImg': 'Enviando a imagem…',
  'roadmap.sendingImgN': 'Enviando imagem {a} de {b}…',
  'roadmap.imgFail1': 'Uma imagem não foi, mas o seu relato chegou.',
  'roadmap.imgFailN': 'As imagens não foram, mas o seu relato chegou.',
  'roadmap.imgFail': 'A imagem não foi, mas o seu relato chegou.',
  'roadmap.guestOff': 'O envio sem conta ainda não está disponível. Entre na sua conta ou tente mais tarde.',
  'roadmap.expired': 'Sua sessão venceu. Toque em Enviar de novo para mandar sem conta.',
  'roadmap.sendFail': 'Não deu para enviar. Tente de novo.',
});

type Written = Omit<BodyOf<'POST /api/feedback'>, 'imgs' | 'gnick'>;

/** `note` tells of pictures that did not get through; a report that did is sent all the same. */
export type SendOutcome = { sent: true; note: string } | { sent: false; text: string };

const TIMEOUT_MS = { report: 15_000, picture: 40_000 } as const;
const PICTURE_TRIES = 2;

export class TeamLine {
  private reports: readonly OwnReport[] = [];
  /** Whose they are. */
  private reportsOf: string | null = null;

  constructor(private readonly account: AccountClient) {}

  get isSignedIn(): boolean {
    return this.account.hasSession;
  }

  /** Those of an account that has signed out since are not shown to the next. */
  get ownReports(): readonly OwnReport[] {
    const { token } = this.account;
    return token !== null && token === this.reportsOf ? this.reports : [];
  }

  async reload(): Promise<void> {
    const { token } = this.account;
    if (token === null) return;
    const reply = await call(this.account, 'GET /api/feedback', undefined, { timeoutMs: TIMEOUT_MS.report });
    if (reply.ok) this.keep(reply.list, token);
  }

  /** @param say tells how far it is */
  async send(written: Written, pictures: readonly ShotImage[], say: (text: string) => void): Promise<SendOutcome> {
    const { token } = this.account;
    const imgs = token !== null && pictures.length > 0 ? pictures.length : undefined;
    const gnick = (token === null && guestName()) || undefined;
    const options = { token, timeoutMs: TIMEOUT_MS.report };
    const reply = await call(this.account, 'POST /api/feedback', { ...written, imgs, gnick }, options);
    if (!reply.ok) {
      if (reply.status !== SESSION_OVER) return { sent: false, text: reply.error || tr('roadmap.sendFail') };
      return { sent: false, text: tr(token === null ? 'roadmap.guestOff' : 'roadmap.expired') };
    }
    if (token !== null && reply.list) this.keep(reply.list, token);
    if (token === null || !reply.id || !imgs) return { sent: true, note: '' };
    const { want, note }: { want?: number; note?: string } = reply.img ?? {};
    const wanted = Math.min(imgs, want ?? 0);
    const failed = imgs - (await this.sendPictures(reply.id, pictures.slice(0, wanted), token, say));
    return { sent: true, note: failed > 0 ? pictureNote(failed, imgs, wanted === 0 ? note : '') : '' };
  }

  private keep(reports: readonly OwnReport[], token: string): void {
    this.reports = reports;
    this.reportsOf = token;
  }

  /** Answers how many got through. */
  private async sendPictures(
    id: number,
    pictures: readonly ShotImage[],
    token: string,
    say: (text: string) => void,
  ): Promise<number> {
    let arrived = 0;
    for (const [n, { blob }] of pictures.entries()) {
      const isOnly = pictures.length === 1;
      say(isOnly ? tr('roadmap.sendingImg') : tr('roadmap.sendingImgN', { a: n + 1, b: pictures.length }));
      const data = await blobToBase64(blob).catch(() => null);
      if (data && (await this.sendPicture({ id, n, data }, token))) arrived++;
    }
    return arrived;
  }

  /** Only a lost connection is worth another try. */
  private async sendPicture(body: BodyOf<'POST /api/feedback/img'>, token: string): Promise<boolean> {
    for (let tried = 0; tried < PICTURE_TRIES; tried++) {
      const options = { token, timeoutMs: TIMEOUT_MS.picture };
      const reply = await call(this.account, 'POST /api/feedback/img', body, options);
      if (reply.ok || !reply.net) return reply.ok;
    }
    return false;
  }
}

function pictureNote(failed: number, offered: number, reason?: string): string {
  if (reason) return reason;
  if (failed < offered) return tr('roadmap.imgFail1');
  return tr(offered > 1 ? 'roadmap.imgFailN' : 'roadmap.imgFail');
}
