/** The offers that are made to one player: the packs that are sold once, and the offer of the day. */
import { PACK_SIZE } from '@/cars/catalogue/modelIds';
import { TRAILS } from '@/cars/cosmetics/trails';
import { registerTexts } from '@/shell/text/texts';
import { ONCE_PACK } from '../knownPrices';

/* The offer of the day */
registerTexts({
  'oferta.title': 'Oferta do dia',
  'oferta.pickTitle': 'Escolha seu pacote de carros',
  'oferta.kickPick': 'Oferta do dia · sua escolha',
  'oferta.kickYou': 'Oferta do dia · para você',
  'fr.sc.kick': 'Só para apoiadores · uma vez',
  'oferta.get': 'Pegar por {price}',
  'oferta.rowPackSub': 'JDM, Alemães, Brasileiros ou Americanos',
  'oferta.rowExclGold': '1 carro exclusivo Ouro à sua escolha',
  'oferta.rowExclRuby': '1 carro exclusivo Rubi à sua escolha',
  'oferta.rowExclSub': 'você escolhe qual na Vitrine Corvena',
  'oferta.owned': 'você já tem: vira diamantes',
  'oferta.forever': 'seu para sempre',
  'oferta.gems': '{gems} diamantes',
  'oferta.gemsSub': 'na conta na hora',
  'oferta.vipDays': 'VIP por {n} dias',
  'oferta.vipSub': 'pinturas, rastros, neon e placa + diamantes todo dia',
  'oferta.packJdm': 'Pacote JDM',
  'oferta.packJdmSub': '{n} lendas japonesas',
  'oferta.packDe': 'Pacote Alemães',
  'oferta.packDeSub': '{n} alemães de rua e de pista',
  'oferta.packBr': 'Pacote Brasileiros',
  'oferta.packBrSub': '{n} clássicos do Brasil',
  'oferta.packUs': 'Pacote Americanos',
  'oferta.packUsSub': '{n} muscle cars',
  'oferta.packOwned': 'você já tem',
  'oferta.packFail': 'Não deu para escolher agora. Tente de novo.',
  'oferta.changesIn': 'A oferta troca em',
});
// These two texts need a number that is already known when the module loads, so they sit in their
// own call with PACK_SIZE as the second argument. Its cars field fills {cars}: were it 5, the row
// would read "1 pacote de 5 carros à sua escolha". The texts above use names such as {n}, {gems}
// and {price}, which this call does not supply, so whoever shows them has to. The shop sheet takes
// {cars} from the same PACK_SIZE, which keeps both promises equal. Renaming that field would leave
// {cars} without a value here. The second text carries strong tags, so it has to be shown as
// markup.
registerTexts(
  {
    'oferta.rowPack': '1 pacote de {cars} carros à sua escolha',
    'oferta.packDone': '<strong>Pacote liberado!</strong> · os {cars} carros já estão na sua garagem',
  },
  PACK_SIZE,
);

/* The welcome and the comeback pack */
registerTexts({
  'oferta.giftGo': 'Pegar tudo por {price}',
  'oferta.endsIn': 'A oferta some em',
  'oferta.choose': 'Escolher',
  'oferta.later': 'Agora não',
  'oferta.close': 'Fechar',
  'oferta.welcome': 'Pacote de boas-vindas',
  'oferta.welcomeKick': 'Pacote de boas-vindas · só uma vez',
  'oferta.welcomeTitle': 'Seu pacote de boas-vindas',
  'oferta.backKick': 'Pacote de volta · só uma vez',
  'oferta.backTitle': 'Sentimos sua falta',
  'oferta.allCars': 'Todos os carros da pista livre',
  'oferta.allCarsSub': 'liberados na hora, sem esperar o nível',
  'oferta.rubySub': 'Kaze 2J, Ryu 34, Stallion GT ou Tubarão SL Rubi: você escolhe na Vitrine',
  'oferta.packGemsSub': 'para pinturas, neon, rastros, placas e o VIP',
  'oferta.trails': 'Pacote de rastros',
});
// The values come from two places. ONCE_PACK brings rubiesWithCars, and the number of trails is
// counted from the TRAILS list, so adding a trail raises the promise without touching the
// sentence. As trails is written after the spread, the count wins over a field of that name in
// ONCE_PACK. The count is taken once, when the module loads. The words around the numbers are
// fixed: the trails named in the sentence must stay in the list, "e mais" needs the count to be
// above the four it names, and "carros exclusivos" is plural, so it reads properly only from 2
// upwards.
registerTexts(
  {
    'oferta.rubies': '{rubiesWithCars} carros exclusivos Rubi à sua escolha',
    'oferta.trailsSub': '{trails} rastros para sempre: neon, chama azul, fantasma, arco-íris e mais',
  },
  { ...ONCE_PACK, trails: TRAILS.length },
);

/* Why an app store sold nothing, or nothing yet */
registerTexts({
  'pay.busy': 'Uma compra já está em andamento.',
  'pay.safe': 'Sua compra está segura e será entregue assim que confirmarmos.',
  'pay.buyOffline': 'Compra feita! Sem conexão agora: os diamantes caem assim que a internet voltar.',
  'pay.confirmFail': 'Não foi possível confirmar a compra.',
  'pay.appleStoreDown': 'A loja da App Store não está disponível agora.',
  'pay.packNoApple': 'Este pacote não está disponível na App Store agora.',
  'pay.buyFailApple': 'Não foi possível concluir a compra. Nada foi cobrado se a Apple não confirmou.',
  'pay.clubeNoApple': 'O Clube não está disponível na App Store agora.',
  'pay.appleDown': 'A App Store não está disponível agora.',
  'pay.appleNoTalk': 'Não foi possível falar com a App Store. Tente de novo.',
  'pay.playStoreDown': 'A loja da Google Play não está disponível agora.',
  'pay.pendingAgain':
    'Você já tinha uma compra deste pacote esperando entrega. Confira o saldo: ela foi enviada de novo.',
  'pay.packNoPlay': 'Este pacote não está disponível na Google Play agora.',
  'pay.buyFailPlay': 'Não foi possível concluir a compra. Nada foi cobrado se a Google Play não confirmou.',
  'pay.clubeNoPlay': 'O Clube não está disponível na Google Play agora.',
  'pay.clubeAlreadyPlay': 'Você já assina o Clube nesta conta da Google. Conferimos de novo a sua assinatura.',
  'pay.subFailPlay': 'Não foi possível concluir a assinatura. Nada foi cobrado se a Google Play não confirmou.',
  'pay.subOffline': 'Assinatura feita! Sem conexão agora: o Clube libera assim que a internet voltar.',
  'pay.playDown': 'A Google Play não está disponível agora.',
  'pay.playNoTalk': 'Não foi possível falar com a Google Play. Tente de novo.',
  'loja.iap.delivered': '<strong>+{qty} diamantes</strong> · compra da {store} entregue',
});
