/** What the sheet of an item says about its price. */
import { registerTexts } from '@/shell/text/texts';
import { VITRINE } from '../catalogue/shopTables';
import { HYPERCARS } from './showcaseTexts';

/* The sheet */
registerTexts({
  'loja.sheet.recharge': 'Recarga de diamantes.',
  'loja.listen': 'Ouvir',
  'loja.owned': 'Já é seu',
  'loja.or': 'ou',
  'loja.buy': 'Comprar',
  'loja.buyPix': 'Comprar com Pix',
  'loja.renewPix': 'Renovar com Pix',
  'loja.use': 'Usar {amt}',
  'loja.balance': 'Seu saldo: {gold} · {gems}',
  'loja.gemsOnly': 'só com diamantes',
  'loja.tapHow': 'toque para ver como ganhar',
  'loja.tapGems': 'toque em {icon}para comprar diamantes',
  'loja.how.gold': 'Ouro você ganha jogando: corridas, missões, recompensa diária e Passe.',
  'loja.how.gems': 'Diamantes grátis: 7º dia seguido da diária, marcos de corridas, Passe e Desafio do dia.',
  'loja.how.gemsBtn': 'Como ganhar diamantes',
  'loja.picking': 'Escolhendo…',
  'loja.save.pct': 'Economize {pct}% <small>no plano anual</small>',
  'loja.save.gems': 'Economize {icon}{save} <small>separado sai {sum}</small>',
  'loja.note.soon': 'loja abre em breve',
  'loja.note.pixSoon': 'Pix abre em breve',
  'loja.note.od': 'Oferta do dia · vale até a meia-noite',
  'loja.note.once': 'só uma vez por conta',
  'loja.note.freeAcc': 'Conta grátis · o que você compra fica salvo nela, no site e no app',
  'loja.note.loan': '<b class="loan-note">Teste · {left}</b>, comprando fica seu para sempre',
  'loja.note.tester': 'preço tester no Pix (-{pct}%)',
});

/* What holds for a payment */
registerTexts({
  'loja.safe.coins': 'Pix · os diamantes caem na hora, automático',
  'loja.safe.coinsCard': 'Pix ou cartão de crédito · os diamantes caem na hora, automático',
  'loja.safe.bundle': 'Pix · tudo cai na hora, automático · o conteúdo é sempre o que está aqui',
  'loja.safe.bundleCard':
    'Pix ou cartão de crédito · tudo cai na hora, automático · o conteúdo é sempre o que está aqui',
  'loja.safe.exclGems': 'Só com diamantes · preço fixo, sem sorteio · libera na hora',
  'loja.safe.exclBoth': 'Com ouro ou diamantes · preço fixo, sem sorteio · libera na hora',
  'loja.safe.rainbow': 'Só com diamantes · edição limitada · libera na hora',
  'loja.safe.gems': 'Só com diamantes · libera na hora',
  'loja.safe.gemsPix': 'Só com diamantes (ou direto no Pix) · libera na hora',
  'loja.safe.both': 'Com ouro ou diamantes · libera na hora · só visual, não muda o desempenho',
  'loja.safe.all': 'Ouro, diamantes ou Pix · libera na hora · só visual, não muda o desempenho',
  'loja.safe.store': 'Pagamento pela {store} · tudo cai na hora · o conteúdo é sempre o que está aqui',
});

/* Exclusive and limited cars */
registerTexts({
  'loja.excl.free': 'Grátis <small class="or">presente</small>',
  'loja.excl.progAll': '{tier}: {a} de {b} seus · completar todos custa no máximo {max}',
  'loja.excl.prog': '{tier}: {a} de {b} seus · completar  custa no máximo {max}',
  'loja.excl.pick': 'Escolher este carro · grátis',
  'loja.excl.pickNote': 'Presente do Pacote de boas-vindas: 1 carro {tier} à sua escolha',
  'loja.excl.off': 'Fora da Vitrine agora',
  'loja.rb.ownedNote': 'Edição limitada RAINBOW · S1: seu para sempre.',
  'loja.rb.arrivesBtn': 'Chega em {left}',
  'loja.rb.soldOut': 'Esgotado para sempre',
  'loja.rb.soonNote':
    'Ainda não chegou na loja. Quando chegar, fica à venda por alguns dias e depois nunca mais volta.',
  'loja.rb.goneNote': 'Este carro já saiu da loja e não volta nunca mais: ninguém consegue comprar agora.',
  'loja.rb.leavesShop': 'sai da loja em {left}',
});
// Each text needs a number from a different table, so both tables are spread into one object:
// {hypers} comes from HYPERCARS and {slots} from VITRINE. A spread lets the later object win, so
// if VITRINE ever gained a key called hypers, it would silently replace the count of hyper cars in
// the locked note. HYPERCARS is the same object that fills the window's own unlock texts, which
// keeps the condition for the secret car equal in both places. Importing it also runs
// showcaseTexts first, so that module's texts are registered before these.
registerTexts(
  {
    'loja.excl.lockedNote':
      'O carro secreto fica à mostra com cadeado: quando você tiver os {hypers} hiper-carros, ele entra na Vitrine e fica lá até você comprar.',
    'loja.excl.offNote':
      'A Vitrine mostra {slots} carros por vez e troca depois de cada compra e à meia-noite. Este carro volta a aparecer.',
  },
  { ...HYPERCARS, ...VITRINE },
);
