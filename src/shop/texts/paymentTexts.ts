/** Paying with real money, and what was bought. */
import { registerTexts } from '@/shell/text/texts';
import { LOYALTY_TERMS } from '../catalogue/shopTables';

/* Pix */
registerTexts({
  'loja.pix.making': 'Gerando o Pix…',
  'loja.pix.fail': 'Não foi possível gerar o Pix.',
  'loja.pix.copy': 'Copiar código Pix',
  'loja.pix.copied': 'Código copiado! Agora cole no app do banco',
  'loja.pix.copyManual': 'Toque e segure no código abaixo → Copiar',
  'loja.pix.waiting': 'Aguardando o pagamento… esta tela libera sozinha.',
  'loja.pix.slow':
    'Já pagou? O banco pode levar até 2 minutos para confirmar. Se fechar esta tela, o item cai na sua conta do mesmo jeito.',
  'loja.pix.offline': 'Sem internet… quando voltar, esta tela confere sozinha.',
  'loja.pix.expired': 'Este Pix venceu. Se você já pagou, o item cai na sua conta sozinho.',
  'loja.pix.again': 'Gerar outro Pix',
});

/* The app stores */
registerTexts({
  'loja.opening': 'Abrindo…',
  'loja.iap.guest': 'Entre na sua conta para comprar',
  'loja.iap.trust': 'Pagamento pela {store} · os diamantes ficam na sua conta do Corvena',
  'loja.iap.credited': '<b>+{qty} diamantes</b> na sua conta. Saldo: <b>{bal}</b>',
  'loja.iap.otherAcc': 'Compra entregue na conta <b>{name}</b> (a conta que estava aberta quando você comprou).',
  'loja.iap.pendApple':
    'Compra aguardando aprovação (por exemplo, "Pedir para comprar"). Os diamantes caem assim que a Apple confirmar.',
  'loja.iap.pendAppleOffer':
    'Compra aguardando aprovação (por exemplo, "Pedir para comprar"). O pacote cai assim que a Apple confirmar.',
  'loja.iap.pendPlay': 'Pagamento pendente na Google Play. Os diamantes caem assim que o pagamento for aprovado.',
  'loja.iap.pendPlayOffer': 'Pagamento pendente na Google Play. O pacote cai assim que o pagamento for aprovado.',
  'loja.od.changed': 'A oferta mudou. Volte ao menu para ver a de agora.',
});

/* What was bought */
registerTexts({
  'loja.done.gems': '+{qty} diamantes na sua conta{extra}. Saldo: <b>{bal}</b>',
  'loja.done.gemsX2': '+{qty} diamantes na sua conta (1ª compra: em dobro!){extra}. Saldo: <b>{bal}</b>',
  'loja.done.creator': '({qty} por apoiar {name})',
  'loja.done.supporter':
    'Bônus: agora você é <b class="staff-badge b-supporter">APOIADOR</b> e ganhou {days} dias de VIP. Valeu!',
  'loja.done.backTo': 'Voltar para {name}',
  'loja.done.spend': 'Gastar na loja',
  'loja.done.vip':
    'Seu VIP está ativo até {date}. Pinturas, rastros, neon, rodas e peças da loja liberados, e na diária você ganha diamantes extras todo dia!',
  'loja.done.bundle1':
    'Pacote liberado! Os diamantes e o VIP já caíram. Agora escolha o seu carro {tier} na Vitrine Corvena.',
  'loja.done.bundleN':
    'Pacote liberado! Os carros da pista livre, os diamantes e o VIP já caíram. Agora escolha os seus {n} carros {tier} na Vitrine Corvena.',
  'loja.done.noAds':
    'Sem anúncios ativo! As recompensas de vídeo chegam na hora, sem assistir, com os mesmos limites do dia.',
  'loja.done.rainbow':
    '{name} é seu para sempre: edição limitada RAINBOW · S1, com a pintura Rainbow S1. Já está na sua garagem.',
  'loja.done.item': '{name} já está na sua garagem.',
  'loja.done.odPack': 'Oferta liberada! Os diamantes já caíram. Agora escolha o seu pacote de carros.',
  'loja.done.odPackExcl':
    'Oferta liberada! Os diamantes já caíram. Agora escolha o seu pacote de carros (e o seu carro {tier} na Vitrine Corvena).',
  'loja.done.odExcl': 'Oferta liberada! Os diamantes já caíram. Agora escolha o seu carro {tier} na Vitrine Corvena.',
  'loja.done.odExclVip':
    'Oferta liberada! Os diamantes e o VIP já caíram. Agora escolha o seu carro {tier} na Vitrine Corvena.',
  'loja.done.od': 'Oferta liberada! Tudo já está na sua conta: os itens na garagem e os diamantes no topo do menu.',
  'loja.done.pickPack': 'Escolher meu pacote',
  'loja.done.pickCar': 'Escolher meu carro',
  'loja.done.pickCars': 'Escolher meus carros',
  'loja.done.toGarage': 'Ir para a garagem',
  'loja.done.close': 'Fechar',
  'loja.done.use': 'Usar agora',
});
// The third way of saying that gems arrived, beside the plain one and the doubled first purchase.
// Only {percent} is filled from LOYALTY_TERMS; {qty}, {extra} and {bal} are the same names as in
// those two texts, so a caller can pass the same values whichever it picks. With a percent of 10
// the middle reads "(bônus de fidelidade: +10%!)"; the percent sign is part of the sentence, so
// the field must be a whole percentage and not a fraction such as 0.1. {extra} touches the bracket
// before it, so a filled one must bring its own leading space, and an empty one leaves no gap.
registerTexts(
  {
    'loja.done.gemsLoyal':
      '+{qty} diamantes na sua conta (bônus de fidelidade: +{percent}%!){extra}. Saldo: <b>{bal}</b>',
  },
  LOYALTY_TERMS,
);
