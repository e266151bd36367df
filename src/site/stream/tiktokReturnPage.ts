/**
 * Where a streamer comes back to after allowing their followers to be counted. It hands what it was given to the server,
 * under the session that the game keeps on this device, and tells what came of it.
 */
import { TOKEN_KEY } from '@/account/client/tokenKey';
import { elById } from '@/base/dom/elements';
import { asRecord, type RawRecord } from '@/base/fields';
import { readText } from '@/base/storage';
import { backEndAddress } from './pageSettings';

const LONGEST = { code: 500, state: 64 } as const;

const TEXTS = {
  notGiven: 'A autorização não foi concluída. Volte ao jogo e tente de novo.',
  signIn: 'Entre na sua conta do Corvena neste navegador e tente de novo pelo jogo.',
  failed: 'Não deu para verificar agora.',
  offline: 'Sem conexão com o servidor do Corvena. Tente de novo.',
} as const;

const countText = (count: unknown) => Number(count).toLocaleString('pt-BR');

/**
 * The server's own error text wins over the general one. A follower count of null means that the
 * number is unknown, which differs from 0: null gives "o TikTok não informou os seguidores", while
 * 1500 is written as "1.500 seguidores".
 */
function outcome({ ok, error, granted, followers, min }: RawRecord): string {
  if (ok !== true) return String(error || TEXTS.failed);
  const found = followers === null ? 'o TikTok não informou os seguidores' : `${countText(followers)} seguidores`;
  if (granted === true) return `Verificado: ${found}. O Corvena Live foi liberado na sua conta.`;
  return `Verificado: ${found}. A liberação automática pede pelo menos ${countText(min)}; a equipe ainda pode liberar à mão.`;
}

async function verify(): Promise<string> {
  const query = new URLSearchParams(location.search);
  const server = backEndAddress();
  // A missing parameter becomes an empty string, which the check below treats as not given. A
  // value over its limit is cut, not refused.
  const code = (query.get('code') ?? '').slice(0, LONGEST.code);
  const state = (query.get('state') ?? '').slice(0, LONGEST.state);
  // Takes the query out of the address, so that a reload does not hand in the same code again. It
  // has to come after the query is read; `query` keeps its own copy for the checks below.
  history.replaceState(null, '', location.pathname);
  if (query.has('error') || !code || !state) return TEXTS.notGiven;
  const token = readText(TOKEN_KEY);
  if (!token) return TEXTS.signIn;
  try {
    const response = await fetch(`${server}/api/streamer/tiktok/callback`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` },
      body: JSON.stringify({ code, state }),
    });
    // A body that is not JSON throws here and ends in the same message as a failed connection.
    return outcome(asRecord(await response.json()));
  } catch {
    return TEXTS.offline;
  }
}

elById('status').textContent = await verify();
