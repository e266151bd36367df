// A creator's link, /c/<code>: the game opens with the code, and the link counts as an invitation of the code's owner.
import { Hono } from 'hono';
import { accountById } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { creatorByCode } from './creators';

export function creatorLinks(backEnd: BackEnd): Hono {
  return new Hono().on('GET', ['/c/:code', '/c/:code/'], (c) => {
    const code = c.req.param('code');
    const query = new URLSearchParams({ apoio: code });
    const creator = creatorByCode(backEnd, code);
    if (creator && !creator.off) query.set('ref', accountById(backEnd, creator.accountId).name);
    return c.redirect(`/?${query}`);
  });
}
