// Collects the texts that modules register into the pt-BR language pack, which translations start from.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { type ESTree, type Plugin, parseSync, Visitor } from 'vite';
import { gameModules, ROOT } from '../projectFiles';

type Texts = { [key: string]: string | Texts };

function textOf(node: ESTree.Node, file: string): string | Texts {
  if (node.type === 'Literal' && typeof node.value === 'string') return node.value;
  if (node.type === 'TemplateLiteral' && node.expressions.length === 0) return node.quasis[0].value.cooked ?? '';
  if (node.type === 'BinaryExpression') return `${textOf(node.left, file)}${textOf(node.right, file)}`;
  if (node.type !== 'ObjectExpression') throw new Error(`${file}: registerTexts takes literal texts only.`);
  const table: Texts = {};
  for (const entry of node.properties) {
    if (entry.type !== 'Property' || entry.computed) throw new Error(`${file}: registerTexts takes literal keys only.`);
    const key = entry.key.type === 'Identifier' ? entry.key.name : String(textOf(entry.key, file));
    table[key] = textOf(entry.value, file);
  }
  return table;
}

/** Adds a module's texts to the pack. Two wordings of one key are refused: the order of imports would pick one. */
export function collectTexts(pack: Texts, file: string, source: string): void {
  const collect = ({ callee, arguments: [table] }: ESTree.CallExpression) => {
    if (callee.type !== 'Identifier' || callee.name !== 'registerTexts') return;
    for (const [key, text] of Object.entries(textOf(table, file))) {
      const clashes = Object.hasOwn(pack, key) && JSON.stringify(pack[key]) !== JSON.stringify(text);
      if (clashes) throw new Error(`${file}: "${key}" is registered elsewhere with another wording.`);
      pack[key] = text;
    }
  };
  if (source.includes('registerTexts('))
    new Visitor({ CallExpression: collect }).visit(parseSync(file, source).program);
}

export function gameTexts(): Texts {
  const pack: Texts = {};
  for (const file of gameModules()) collectTexts(pack, file, readFileSync(join(ROOT, file), 'utf8'));
  return pack;
}

export function textPack(): Plugin {
  return {
    name: 'corvena:text-pack',
    generateBundle() {
      this.emitFile({ type: 'asset', fileName: 'i18n/pt-BR.json', source: JSON.stringify(gameTexts()) });
    },
  };
}
