// Names every text that is not wholly translated. Paths narrow it to the files below them, and `--todo` prints the
// missing entries in pt-BR, ready to be pasted into a file of `translations/` and worded there.
import { parseArgs } from 'node:util';
import { projectSources } from '../texts/textCatalogue';
import { type TranslationProblem, translationProblems } from './translationRule';

function todoList(problems: TranslationProblem[]): string {
  const sections = ['keys', 'phrases'].map((section) => {
    const lines = problems.flatMap(({ missing }) => {
      if (missing?.section !== section) return [];
      const original = JSON.stringify(missing.original);
      return [`    ${JSON.stringify(missing.name)}: { "en": ${original}, "es": ${original} }`];
    });
    return `  "${section}": {\n${lines.join(',\n')}\n  }`;
  });
  return `{\n${sections.join(',\n')}\n}`;
}

const { values, positionals: paths } = parseArgs({ options: { todo: { type: 'boolean' } }, allowPositionals: true });
const isAskedFor = (file: string): boolean => paths.length === 0 || paths.some((path) => file.startsWith(path));
const problems = translationProblems(projectSources()).filter(({ files }) => files.some(isAskedFor));
const report = problems.map(({ files, what }) => `${files[0]}: ${what}`).join('\n');
console.log(values.todo ? todoList(problems) : report || 'Every text has its English and Spanish.');
process.exitCode = problems.length > 0 ? 1 : 0;
