/** Links of the scheme `corvena://` open the iPhone app at a place in the game. The shell keeps one until it is taken. */
import { asRecord } from '@/base/fields';
import { inAppShell, isIosApp } from './appShell';
import { callPlugin, hasShellBridge } from './shellBridge';

export type DeepLink = { kind: 'ranqueada' } | { kind: 'containers' } | { kind: 'evento'; ev: string };

/** The key of the event that a link's slug stands for. */
const DEEP_LINK_EVENTS: ReadonlyMap<string, string> = new Map([
  ['halloween', 'halloween'],
  ['dia-das-criancas', 'criancas'],
  ['criancas', 'criancas'],
]);

export function parseDeepLink(link: unknown): DeepLink | null {
  const text = typeof link === 'string' ? link.trim().toLowerCase() : '';
  const path = /^corvena:\/\/([^?#]*)/.exec(text)?.[1] ?? '';
  const [place, slug] = path.split('/').filter(Boolean);
  if (place === 'temporada' || place === 'ranqueada') return { kind: 'ranqueada' };
  if (place === 'containers' || place === 'container') return { kind: 'containers' };
  const ev = place === 'evento' && DEEP_LINK_EVENTS.get(slug);
  return ev ? { kind: 'evento', ev } : null;
}

/** Hands over the link that opened the app, and each one that arrives while it runs. */
export function listenDeepLinks(onLink: (link: DeepLink) => void): void {
  if (!inAppShell() || !isIosApp() || !hasShellBridge()) return;
  const take = async (): Promise<void> => {
    const reply = await callPlugin('CorvenaDeepLink', 'take', {});
    const link = reply.ok && parseDeepLink(asRecord(reply.answer).url);
    if (link) onLink(link);
  };
  void take();
  addEventListener('corvenaLink', take);
}
