/** The exclusive cars' window, and the RAINBOW sale. */
import { EXCLUSIVE_IDS, exclusiveTier, SECRET_POWER } from '@/cars/catalogue/exclusiveCars';
import { registerTexts } from '@/shell/text/texts';

/** Whoever has all of them may buy the secret car. */
export const HYPERCARS = { hypers: EXCLUSIVE_IDS.filter((id) => exclusiveTier(id) === 'hyper').length };

/* Exclusive cars */
registerTexts({
  'loja.tier.red': 'Rubi',
  'loja.tier.gold': 'Ouro',
  'loja.tier.hyper': 'Hiper-carro',
  'loja.tier.secret': 'Secreto',
  'loja.exclDesc.red':
    'Carro exclusivo Rubi: vem na pintura Rubi, que muda de tom, e libera essa pintura para todos os seus carros (dá para repintar ele também). Mesmo desempenho dos outros carros.',
  'loja.exclDesc.gold':
    'Carro exclusivo Ouro: vem na pintura Ouro, que muda de tom, e libera essa pintura para todos os seus carros (dá para repintar ele também). Mesmo desempenho dos outros carros.',
  'loja.exclDesc.hyper':
    'Hiper-carro: mais velocidade, nitro e direção com a Potência hiper ligada (corrida de treino, fora do ranking). No ranking, no online e no Desafio do dia anda igual aos outros.',
  'loja.selo.exclCar': 'Carro exclusivo',
  'loja.vitrine': 'Vitrine Corvena',
  'loja.vit.timerAria': 'A vitrine troca em',
  'loja.vit.fixed': 'Preço fixo',
  'loja.vit.pick': 'Escolha 1 de {n}',
  'loja.vit.takeIt': 'Leva o que vê',
  'loja.vit.gift': '<b>Presente:</b> escolha {list} de graça (qualquer um desta lista)',
  'loja.vit.giftCar1': '1 carro {tier}',
  'loja.vit.giftCars': '{n} carros {tier}',
  'loja.vit.and': ' e ',
  'loja.vit.onSale': 'À venda agora',
  'loja.vit.inGarage': 'Já está na sua garagem ✓',
  'loja.vit.progAria': 'Exclusivos que você tem',
  'loja.vit.how': 'Como funciona e preços',
  'loja.vit.rule1': 'Escolha 1 dos {n}, pague e leve exatamente ele.',
  'loja.vit.rule2': 'Os outros voltam e a vitrine troca (à meia-noite também).',
  'loja.vit.rule3': 'Hiper-carros e o secreto: só com diamantes.',
  'loja.vit.max': 'Coleção inteira: no máximo {qty}',
  'loja.vit.midnight': 'troca à meia-noite',
});
// The count is worked out from the catalogue once, when this module loads: the exclusive cars are
// filtered down to those of the hyper tier, and the length of that list becomes {hypers}. Adding a
// hyper car to the catalogue therefore raises the number in these three texts without an edit
// here; with five such cars the first reads "Libera com os 5 hiper-carros". The constant has to
// stay above this call, since it is read while the module runs.
registerTexts(
  {
    'loja.vit.unlock': 'Libera com os {hypers} hiper-carros',
    'loja.vit.with': 'com os {hypers} hiper-carros',
    'loja.vit.rule4': 'O secreto libera depois dos {hypers} hiper-carros e fica à mostra até você comprar.',
  },
  HYPERCARS,
);
// This description belongs with the other loja.exclDesc texts, but is registered apart because
// {everySeconds} is filled from SECRET_POWER, the object that describes the car's power. With
// everySeconds at 8 it reads "atravessa 1 carro a cada 8 s". The single car in that sentence and
// the exclusion from the ranking are plain words, so a change to either rule needs a new wording
// here.
registerTexts(
  {
    'loja.exclDesc.secret':
      'O carro secreto: atravessa 1 carro a cada {everySeconds} s. Corridas com ele não entram no ranking.',
  },
  SECRET_POWER,
);

/* RAINBOW */
registerTexts({
  'loja.rb.car': 'Carro RAINBOW',
  'loja.rb.desc': 'Nº {n} de {total} da coleção RAINBOW · S1 (Temporada 1). Quando sair da loja, não volta nunca mais.',
  'loja.rb.season': 'Temporada 1',
  'loja.rb.limited': 'Edição limitada',
  'loja.rb.never': 'Não volta mais',
  'loja.rb.mine': 'Na sua garagem ✓',
  'loja.rb.arrives': 'chega em {left}',
  'loja.rb.leaves': 'sai em {left}',
  'loja.rb.lastDay': 'último dia! {left}',
  'loja.rb.opens': 'A coleção abre em {left}',
  'loja.rb.next': 'Próximo carro em {left}',
  'loja.rb.noMore': 'Não chega mais nenhum carro nesta temporada',
  'loja.rb.done': 'A coleção RAINBOW · S1 acabou: os {n} carros já passaram e não voltam mais.',
  'loja.rb.progAria': 'Carros que já passaram',
  'loja.rb.passed': '{a}/{b} já passaram',
  'loja.rb.youHave': 'você tem {n}',
});
