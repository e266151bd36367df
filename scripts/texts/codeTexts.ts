// Reads the pt-BR texts out of a module without running it: the tables that it registers, and its data tables.
import { type ESTree, parseSync, Visitor } from 'vite';

/** A plain text, or one text per plural category. */
export type Wording = string | { [category: string]: Wording };

/** The functions that take a literal table of texts, and what the pack puts before its keys. */
const KEY_PREFIXES = new Map([
  ['registerTexts', ''],
  ['defineReasons', 'srv.'],
]);

/** What stands beside the texts in the rows of a table: ids, colours, and badges such as "GT". */
const ID_OR_STYLE = /^[a-z#][\w:.-]*$|^[\da-f]{6}$|^[A-Z]{2,3}$|gradient\(/;

function plainText(node: ESTree.Node): string | undefined {
  if (node.type === 'Literal' && typeof node.value === 'string') return node.value;
  if (node.type === 'TemplateLiteral' && node.expressions.length === 0) return node.quasis[0].value.cooked ?? '';
  if (node.type !== 'BinaryExpression') return undefined;
  const [left, right] = [plainText(node.left), plainText(node.right)];
  return left === undefined || right === undefined ? undefined : left + right;
}

const nameOf = (node: ESTree.Node): string => (node.type === 'Identifier' ? node.name : (plainText(node) ?? ''));

function literalWording(node: ESTree.Node, file: string): Wording {
  if (node.type === 'TSAsExpression') return literalWording(node.expression, file);
  const text = plainText(node);
  if (text !== undefined) return text;
  if (node.type !== 'ObjectExpression') throw new Error(`${file}: a table of texts takes literal texts only.`);
  const entries = node.properties.map((entry) => {
    if (entry.type !== 'Property' || entry.computed) throw new Error(`${file}: a table of texts takes literal keys.`);
    return [nameOf(entry.key), literalWording(entry.value, file)];
  });
  return Object.fromEntries(entries);
}

/** Every key that a module registers, with its pt-BR wording. */
export function registeredTexts(file: string, source: string): [key: string, wording: Wording][] {
  if (![...KEY_PREFIXES.keys()].some((name) => source.includes(`${name}(`))) return [];
  const found: [string, Wording][] = [];
  new Visitor({
    CallExpression({ callee, arguments: [table] }) {
      const prefix = KEY_PREFIXES.get(nameOf(callee));
      if (prefix === undefined) return;
      for (const [key, wording] of Object.entries(literalWording(table, file))) found.push([prefix + key, wording]);
    },
  }).visit(parseSync(file, source).program);
  return found;
}

function textsWithin(node: ESTree.Node | null): string[] {
  if (!node) return [];
  if (node.type === 'TSAsExpression' || node.type === 'TSSatisfiesExpression') return textsWithin(node.expression);
  if (node.type === 'ArrayExpression') return node.elements.flatMap(textsWithin);
  if (node.type === 'CallExpression') return node.arguments.flatMap(textsWithin);
  if (node.type === 'SpreadElement') return textsWithin(node.argument);
  if (node.type === 'ObjectExpression') return node.properties.flatMap(textsWithin);
  if (node.type === 'Property') return textsWithin(node.value);
  const text = plainText(node);
  return text && !ID_OR_STYLE.test(text) ? [text] : [];
}

/** The texts that a module keeps under the given names, which are those of fields or of whole constants. */
export function tableTexts(file: string, source: string, names: readonly string[]): string[] {
  const found: string[] = [];
  const take = (name: ESTree.Node, value: ESTree.Node | null): void => {
    if (names.includes(nameOf(name))) found.push(...textsWithin(value));
  };
  new Visitor({
    Property: ({ key, value }) => take(key, value),
    VariableDeclarator: ({ id, init }) => take(id, init),
  }).visit(parseSync(file, source).program);
  return found;
}
