/**
 * Runs inside the page, before the game: a browser that is too old to read the game would wait for it for ever, so this
 * says what helps. Such a browser has to understand this file itself, hence the words of 2009: no `const` inside a
 * function, no arrow, no template.
 */

/** Each engine learned one of these late: an iPhone to look behind, with iOS 16.4. */
const LOOK_BEHIND = '(?<!a)b';
const LATE_STYLES = ['selector(:has(a))', '(zoom: 1)'];

/** On an iPhone every browser is as old as the system. */
const WHAT_HELPS: Record<string, Record<'ios' | 'other', string>> = {
  pt: {
    ios: 'O sistema deste aparelho é antigo demais para o Corvena. Atualize em Ajustes, Geral, Atualização de Software.',
    other: 'Este navegador é antigo demais para o Corvena. Atualize-o ou abra o jogo no Chrome ou no Firefox.',
  },
  es: {
    ios: 'El sistema de este dispositivo es demasiado antiguo para Corvena. Actualízalo en Ajustes, General, Actualización de software.',
    other: 'Este navegador es demasiado antiguo para Corvena. Actualízalo o abre el juego en Chrome o Firefox.',
  },
  en: {
    ios: 'This device’s system is too old for Corvena. Update it in Settings, General, Software Update.',
    other: 'This browser is too old for Corvena. Update it, or open the game in Chrome or Firefox.',
  },
};

function canReadGame(): boolean {
  try {
    return new RegExp(LOOK_BEHIND).test('b') && LATE_STYLES.every(isKnown);
  } catch {
    return false;
  }
}

function isKnown(condition: string): boolean {
  return CSS.supports(condition);
}

function isIos(agent: string): boolean {
  return /iPhone|iPad|iPod/.test(agent) || (/Macintosh/.test(agent) && navigator.maxTouchPoints > 1);
}

function turnAway(layer: HTMLElement): void {
  layer.id = 'fatal';
  layer.setAttribute('role', 'alert');
  layer.textContent = (WHAT_HELPS[String(navigator.language).slice(0, 2)] || WHAT_HELPS.pt)[
    isIos(navigator.userAgent) ? 'ios' : 'other'
  ];
  document.body.appendChild(layer);
  // Half a game must not start behind the words.
  window.stop?.();
}

if (!canReadGame()) turnAway(document.createElement('div'));

export {};
