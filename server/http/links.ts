// The addresses that players pass on. Each leads into the game with what it carries.
import { Hono } from 'hono';
import type { BackEnd } from '../BackEnd';
import { creatorLinkQuery } from '../creator/creatorLink';

function intoGame(parameter: string, value: string | undefined): string {
  return value ? `/?${new URLSearchParams({ [parameter]: value })}` : '/';
}

export function sharedLinks(backEnd: BackEnd): Hono {
  return new Hono()
    .on('GET', ['/baixar', '/baixar/'], (c) => c.redirect(intoGame('ref', c.req.query('ref'))))
    .on('GET', ['/c/:code', '/c/:code/'], (c) => c.redirect(`/?${creatorLinkQuery(backEnd, c.req.param('code'))}`));
}
