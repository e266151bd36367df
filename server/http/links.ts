// The addresses that creators pass on. Each leads into the game with what it carries.
import { Hono } from 'hono';
import type { BackEnd } from '../BackEnd';
import { creatorLinkQuery } from '../creator/creatorLink';

export function sharedLinks(backEnd: BackEnd): Hono {
  return new Hono().on('GET', ['/c/:code', '/c/:code/'], (c) =>
    c.redirect(`/?${creatorLinkQuery(backEnd, c.req.param('code'))}`),
  );
}
