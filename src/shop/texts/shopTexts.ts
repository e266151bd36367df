/** What the shop's list says. The other files of this folder hold the rest of the shop's words. */
import { VIP_GEMS, WELCOME_GEMS } from '@/economy/promisedGifts';
import { registerTexts } from '@/shell/text/texts';
import { FIRST_FACTOR, LOYALTY_TERMS } from '../catalogue/shopTables';
import './buyingTexts';
import './collectionTexts';
import './showcaseTexts';
import './kindTexts';
import './paymentTexts';

/* The frame of the screen */
registerTexts({
  'loja.title': 'Loja',
  'loja.navAria': 'Categorias da loja',
  'loja.buyGemsAria': 'Seu ouro e seus diamantes · comprar diamantes',
  'loja.walletAria': 'Seu ouro e seus diamantes · como ganhar mais',
  'loja.loading': 'Carregando a loja…',
  'loja.soonNote': 'A loja abre em breve. Toque num item para ver como fica no seu carro.',
  'loja.soon.rims': 'As rodas novas chegam na loja na próxima atualização. Volte daqui a pouco!',
  'loja.soon.parts': 'As peças novas chegam na loja na próxima atualização. Volte daqui a pouco!',
  'loja.storeNote':
    'Ganhe ouro correndo, nas missões, no Passe e na recompensa diária. Diamantes: 7º dia seguido, marcos de corridas, Passe e Desafio do dia.',
  'loja.login.title': 'Entre para comprar',
  'loja.login.sub': 'Seu ouro, seus diamantes e seus itens ficam salvos na sua conta, em qualquer aparelho',
  'loja.login.cta': 'Entrar',
  'loja.foot.store':
    'Tudo é mostrado antes de comprar, sem sorteio, e é só visual: os carros da loja têm o mesmo desempenho (hiper-carros só andam mais com a Potência hiper, em treino fora do ranking). Compre com ouro ou diamantes. Ouro e diamante não se trocam.',
  'loja.foot.pix':
    'Tudo é mostrado antes de comprar, sem sorteio, e é só visual: os carros da loja têm o mesmo desempenho (hiper-carros só andam mais com a Potência hiper, em treino fora do ranking). Compre com ouro, diamantes ou Pix. Ouro e diamante não se trocam.',
});
// A variant of loja.storeNote that names a welcome gift and other ways to earn gems. It needs a
// call of its own because {gems} is filled from WELCOME_GEMS, while the plain note has no number
// in it. The dots belong to one flat key, so loja.storeNote can be a text itself and also the
// beginning of this longer key.
registerTexts(
  {
    'loja.storeNote.sdg':
      'Ganhe ouro correndo, nas missões, no Passe e na recompensa diária. Diamantes: {gems} na conta nova, Passe Premium e relatos de bug que ajudam o jogo.',
  },
  WELCOME_GEMS,
);

/* Categories and filters */
registerTexts({
  'loja.nav.destaques': 'Destaques',
  'loja.nav.diamantes': 'Diamantes',
  'loja.nav.carros': 'Carros',
  'loja.nav.visual': 'Personalização',
  'loja.nav.visualShort': 'Visual',
  'loja.nav.pacotes': 'Pacotes',
  'loja.nav.passe': 'Passe e VIP',
  'loja.nav.passeShort': 'Passe/VIP',
  'loja.nav.mercado': 'Mercado dos jogadores',
  'loja.nav.mercadoShort': 'Mercado',
  'loja.market.sub': 'Carros montados por outros pilotos · venda os seus',
  'loja.bar.subs': 'Subcategorias',
  'loja.bar.all': 'Todos',
  'loja.bar.back': 'Voltar',
  'loja.bar.more': 'Mais subcategorias',
  'loja.bar.seeMore': 'Ver mais',
  'loja.bar.show': 'Mostrar',
  'loja.bar.everything': 'Tudo',
  'loja.bar.notOwned': 'Não tenho',
  'loja.bar.owned': 'Já tenho',
  'loja.empty.none': 'Você ainda não tem nada daqui.',
  'loja.empty.all': 'Você já tem tudo daqui.',
  'loja.empty.nothing': 'Nada por aqui agora.',
  'loja.carPacks': 'Pacotes de carros',
  'loja.carDeals': 'Avulsos em oferta',
});

/* Cards */
registerTexts({
  'loja.unlocked': 'Liberado',
  'loja.free': 'Grátis',
  'loja.inGarage': 'Na garagem',
  'loja.gemsOnlyShort': 'só diamantes',
  'loja.tag.loan': 'Teste · {left}',
  'loja.tag.deal': '-{off}% hoje',
  'loja.tag.active': 'Ativo',
  'loja.tag.excl': 'Exclusivo',
  'loja.tag.best': 'Melhor preço',
  'loja.count.car1': '1 carro',
  'loja.count.cars': '{n} carros',
  'loja.count.trail1': '1 rastro',
  'loja.count.trails': '{n} rastros',
  'loja.count.visual1': '1 visual',
  'loja.count.visuals': '{n} visuais',
  'loja.count.rim1': '1 roda',
  'loja.count.rims': '{n} rodas',
  'loja.count.part1': '1 peça',
  'loja.count.parts': '{n} peças',
  'loja.contents': 'O que vem <b>{n}</b>',
});

/* Highlights */
registerTexts({
  'loja.canBuy': 'Com o seu ouro você já pode comprar:',
  'loja.deals': 'Ofertas do dia',
  'loja.deals.ends': 'trocam em',
  'loja.go.gems': 'Comprar diamantes',
  'loja.go.gemsUp': 'Até {qty} diamantes',
  'loja.go.gemsUpFirst': 'Até {qty} diamantes · 1ª compra em dobro',
  'loja.go.rbSoon': 'Edição limitada · abre em breve',
  'loja.go.rbSale': 'Edição limitada · {n} à venda agora',
  'loja.go.vit': 'Preço fixo · sem sorteio · escolha 1 de {n}',
  'loja.go.vipOn': 'VIP ativo · renove e some os dias',
  'loja.go.vip': 'Diamantes todo dia · visual · nome dourado',
});

/* Gems */
registerTexts({
  'loja.coin.first': 'Dobro na 1ª compra',
  'loja.coin.best': 'Melhor valor',
  'loja.coin.bonus': '{a} + <b>{b} de bônus</b>',
  'loja.trust.pix': '<span>Pix</span> cai na hora, automático · os diamantes ficam na sua conta, no site e no app',
  'loja.trust.card':
    '<span>Pix</span> ou <span>cartão</span> cai na hora, automático · os diamantes ficam na sua conta, no site e no app',
  'loja.supporter':
    'Na 1ª compra: tag <b class="staff-badge b-supporter">APOIADOR</b> para sempre + {days} dias de VIP (compra a partir de R$ {least})',
  'loja.facts.lead': 'Pegue na hora, sem juntar ouro',
  'loja.facts.a': 'VIP e Passe Premium',
  'loja.facts.b': 'Hiper-carros e Mercado',
  'loja.facts.c': 'Qualquer visual',
  'loja.earnBox': 'Como ganhar ouro e diamantes',
  'loja.gemsRule':
    'Diamante é a única moeda vendida por dinheiro. Diamante e ouro não se trocam entre si, e diamantes não voltam em dinheiro.',
  'loja.wanted': 'Você estava vendo <b>{name}</b>',
  'loja.wanted.need': 'Você estava vendo <b>{name}</b>: faltam {qty}',
  'loja.wanted.back': 'Voltar para o item',
});
// FIRST_FACTOR is a bare value and not an object of named values, so it is wrapped under the name
// that the placeholder uses. A factor of 2 gives "×2 na 1ª compra". Only this text follows the
// constant: loja.coin.first and loja.go.gemsUpFirst say "double" in words, so they have to be
// reworded by hand if the factor changes.
registerTexts({ 'loja.coin.x2': '×{times} na 1ª compra' }, { times: FIRST_FACTOR });
// LOYALTY_TERMS supplies the percentage and the three pack sizes, while {n}, the purchases still
// to go, stays open until the text is shown. One missing purchase has its own text because the
// Portuguese verb changes with the number: "Falta 1 compra", but "Faltam 3 compras". The badge
// loja.coin.loyalty takes its percentage from the same object, so with 10 the hint promises +10%
// and the badge shows +10% too. Keep the three in one call so that they can't drift apart.
registerTexts(
  {
    'loja.loyal.one':
      'Falta 1 compra para ganhar <b>+{percent}%</b> no próximo pacote grande ({large}, {larger} ou {largest})',
    'loja.loyal.many':
      'Faltam {n} compras para ganhar <b>+{percent}%</b> no próximo pacote grande ({large}, {larger} ou {largest})',
    'loja.coin.loyalty': 'Fidelidade +{percent}%',
  },
  LOYALTY_TERMS,
);

/* Rewards without their videos */
registerTexts({
  'loja.noAds': 'Sem anúncios',
  'loja.noAdsLead':
    'Os anúncios do jogo já são opcionais. Isto só pula o vídeo: a recompensa chega na hora, com os mesmos limites do dia.',
  'loja.forever': 'Para sempre',
  'loja.sheet.allAccount': 'Para a conta toda',
});

/* VIP */
registerTexts({
  'loja.vip.year': '1 ano',
  'loja.vip.days': '{days} dias',
  'loja.vip.addShort': 'soma aos seus dias',
  'loja.vip.saveShort': 'economize {pct}%',
  'loja.vipLead': 'Diamantes todo dia + visual liberado + nome em dourado',
  'loja.vipGives': 'VIP dá',
  'loja.vg.gemsLine': 'todo dia, na diária',
  'loja.vg.visual': 'Visual liberado',
  'loja.vg.visualLine': '{n} rastros, pinturas e neon',
  'loja.vg.plate': 'Placa e título',
  'loja.vg.plateLine': 'placa com {styles} estilos',
  'loja.vg.name': 'Nome dourado',
  'loja.vg.nameLine': 'selo VIP no ranking',
  'loja.vg.parts': 'Rodas e peças',
  'loja.vg.partsLine': 'da loja, enquanto durar',
  'loja.vg.room': 'Sala cheia',
  'loja.vg.roomLine': 'vagas extras com amigos',
});
// The daily amount comes from VIP_GEMS, so the promise in the shop moves with the economy's own
// number. The text is only half of a line: loja.vg.gemsLine, registered above without a number,
// adds that the gems come every day with the daily reward.
registerTexts({ 'loja.vg.gems': '+{gems} diamantes' }, VIP_GEMS);
