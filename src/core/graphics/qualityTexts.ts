/** What the game says when it changes the quality, to the player and to the performance log. */
import type { Markup } from '@/base/dom/html';
import { type QualityChoice, qualityStep } from '@/render/quality/QualityUp';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';

registerTexts({
  'gq.q.lite': 'Muito baixo',
  'gq.q.low': 'Baixo',
  'gq.q.medium': 'Médio',
  'gq.q.high': 'Alto',
  'gq.overlay': '<strong>Ajustando os gráficos</strong><span>para rodar liso no seu aparelho</span>',
  'gq.downPicked':
    '<strong>Gráficos no {q}</strong> · o aparelho estava travando muito. Dá para voltar em Ajustes → Gráficos',
  'gq.downNext': '<strong>Gráficos no {q}</strong> · o aparelho estava travando. Vale a partir da próxima corrida',
  'gq.auto': '<strong>Gráficos no {q}</strong> · ajustado sozinho para rodar liso',
  'gq.upTest': '<strong>Gráficos no {q}</strong> · testando um nível acima',
  'gq.aaOff': '<strong>Antisserrilhado desligado</strong> · ajustado sozinho para rodar liso',
});

/** Every change of quality stands in the performance log under this name. */
export const QUALITY_LOG = 'troca-qualidade';

const NAME_BY_STEP = ['gq.q.lite', 'gq.q.low', 'gq.q.medium', 'gq.q.high'] as const;

export function qualityNotice(key: `gq.${'downPicked' | 'downNext' | 'auto' | 'upTest'}`, to: QualityChoice): Markup {
  return trHtml(key, { q: tr(NAME_BY_STEP[qualityStep(to)]) });
}

export function qualityLogName(choice: QualityChoice): string {
  return qualityStep(choice) === 0 ? 'low muito baixo' : choice.quality;
}
