// One letter beyond Latin-1 makes the engine keep a whole script at two bytes a letter. The game's code has a few
// hundred of them, in signs and icons, so the build writes those escaped.
import type { Plugin } from 'vite';

const WIDE_LETTER = /[^\0-\xff]/g;

export function escapeWideLetters(code: string): string {
  return code.replace(WIDE_LETTER, (letter) => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`);
}

export function narrowLetters(): Plugin {
  return {
    name: 'corvena:narrow-letters',
    apply: 'build',
    enforce: 'post',
    generateBundle(_options, bundle) {
      for (const file of Object.values(bundle)) if (file.type === 'chunk') file.code = escapeWideLetters(file.code);
    },
  };
}
