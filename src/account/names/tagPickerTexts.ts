/** The words of the tag picker. */
import { registerTexts } from '@/shell/text/texts';

// The names in braces are fixed: whoever shows a text hands over its values under {n} or {tag}.
// The limit comes in as {n} both in 'tags.intro' and in 'tags.max', so neither text carries a
// number of its own.
registerTexts({
  'tags.title': 'Tags e emblemas',
  'tags.intro':
    'Escolha o que aparece no seu nome: até {n} tags, na ordem em que você tocar. A 1ª vai na frente e é a que aparece no ranking.',
  'tags.preview': 'Assim seu nome aparece',
  'tags.remove': 'Tirar {tag}',
  'tags.groupTags': 'Tags',
  'tags.groupEmb': 'Emblemas',
  'tags.saving': 'Salvando…',
  'tags.save': 'Salvar escolha',
  'tags.savedBtn': 'Salvo',
  'tags.undo': 'Desfazer',
  'tags.reset': 'Voltar ao padrão',
  'tags.max': 'No máximo {n} tags. Tire uma para escolher outra.',
  'tags.saved': 'Salvo! Os outros já veem assim.',
  'tags.resetOk': 'Voltou ao padrão.',
  'tags.expired': 'Venceu · volta quando renovar',
  'tags.writeTitle': 'Escreva seu título abaixo',
});
