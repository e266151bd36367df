/** What the sheet of an item promises, line by line. */
import { SECRET_POWER } from '@/cars/catalogue/exclusiveCars';
import { PACK_SIZE } from '@/cars/catalogue/modelIds';
import { COLOURED_LASERS } from '@/cars/cosmetics/lights';
import { SPECIAL_PAINTS } from '@/cars/cosmetics/paints';
import { TRAILS } from '@/cars/cosmetics/trails';
import { PLATE_LENGTH, PLATE_STYLES } from '@/cars/look/plateText';
import { CAMBER } from '@/cars/wheels/wheelFit';
import { MARKET_LOCK } from '@/economy/market/marketRecords';
import { VIP_GEMS } from '@/economy/promisedGifts';
import { registerTexts } from '@/shell/text/texts';
import { OFFER_LIMITS } from '../catalogue/shopEntry';
import { VITRINE } from '../catalogue/shopTables';

/* For many kinds */
registerTexts({
  'loja.perk.othersSee': 'Os outros pilotos veem no online',
  'loja.perk.hear': 'Toque em Ouvir para escutar antes de comprar',
  'loja.perk.foreverNoExp': 'Tudo seu para sempre, sem prazo',
  'loja.perk.foreverNoExp1': 'Seu para sempre, sem prazo',
  'loja.perk.anyCar': 'Vale em qualquer carro da sua garagem',
  'loja.perk.swap': 'Troque quando quiser, de graça',
  'loja.perk.samePerf': 'Mesmo desempenho de todos: é pelo estilo',
  'loja.perk.visualOnly': 'Só visual: mesmo desempenho dos outros carros',
});

/* Gems and VIP */
registerTexts({
  'loja.perk.coins.first': '1ª compra de diamantes: você recebe {qty} diamantes (o dobro)',
  'loja.perk.coins.supporter':
    'Bônus de apoiador: tag APOIADOR para sempre + {days} dias de VIP de presente (na 1ª compra)',
  'loja.perk.coins.xv': 'Apoiador entra em salas cheias (vagas extras): nunca mais fica de fora da sala dos amigos',
  'loja.perk.coins.a':
    'Compra tudo na hora: VIP, Passe Premium, Kit Premium, hiper-carros e Mercado (só com diamantes)',
  'loja.perk.coins.b': 'Não vencem: gaste hoje ou daqui a um ano',
  'loja.perk.coins.c': 'Ficam na sua conta: os mesmos no site e no app',
  'loja.perk.vip.d': 'Rodas e peças da loja enquanto durar (Kit Premium e carros não entram)',
  'loja.perk.vip.e': 'Selo VIP dourado no nome, na pista e no ranking',
  'loja.perk.vip.xv': 'Entra em salas cheias (vagas extras): corra com os amigos mesmo com a sala lotada',
  'loja.perk.vip.year': 'Válido por 1 ano',
  'loja.perk.vip.days': 'Válido por {days} dias',
});
registerTexts({ 'loja.perk.vip.a': '+{gems} diamantes todo dia (na recompensa diária)' }, VIP_GEMS);

/* Offers */
registerTexts({
  'loja.perk.od.owned': '{name} (você já tem: vira diamantes)',
  'loja.perk.od.dupes':
    'Item que você já tem vira diamantes (até {max} no total) · o conteúdo é sempre este, sem sorteio',
  'loja.perk.od.payApple': 'Pagamento pela App Store, cai na hora',
  'loja.perk.od.payPlay': 'Pagamento pela Google Play, cai na hora',
  'loja.perk.od.payPix': 'Pix, cai na hora',
  'loja.perk.exclPick1': '1 carro exclusivo {tier} à sua escolha: você escolhe qual na Vitrine Corvena',
  'loja.perk.exclPickN': '{n} carros exclusivos {tier} à sua escolha: você escolhe quais na Vitrine Corvena',
  'loja.perk.freeCars': 'Todos os carros da pista livre liberados na hora, sem esperar o nível',
  'loja.perk.bundleItem': '{name} (se já tiver, vira {qty} diamantes)',
  'loja.perk.gemsIn': '{qty} diamantes na conta',
  'loja.perk.vipDays':
    'VIP por {days} dias: pinturas, rastros, neon, placa, rodas e peças da loja e diamantes extras por dia',
  'loja.perk.onceStore': 'Só uma vez por conta · pagamento pela {store}, cai na hora',
  'loja.perk.oncePix': 'Só uma vez por conta · Pix, cai na hora',
  'loja.perk.noads.a': 'Sem anúncios: as recompensas de vídeo chegam na hora, sem assistir',
  'loja.perk.noads.b': 'Vale para o cone do vídeo nos Prêmios de Mérito e para abrir container na hora',
  'loja.perk.noads.c': 'Os mesmos limites do dia de cada recompensa (não vira recompensa infinita)',
  'loja.perk.noads.d': 'Os anúncios do jogo já são todos opcionais: ninguém é obrigado a ver vídeo',
  'loja.perk.noads.e': 'Compra única, para sempre nesta conta (site, PC e app Android). No iPhone não há anúncios',
});

/* Cars */
registerTexts({
  'loja.perk.excl.hyper':
    'Anda mais só com a Potência hiper (treino, fora do ranking). No ranking, online e Desafio do dia: igual a todos',
  'loja.perk.excl.gemsOnly': 'Só com diamantes · preço fixo, sem sorteio',
  'loja.perk.excl.both': 'Com ouro ou diamantes · preço fixo, sem sorteio',
  'loja.perk.excl.merito':
    'Seu para sempre · Rubi e Ouro também saem nos Prêmios de Mérito (cones + mérito, sem sorte)',
  'loja.perk.excl.forever': 'Seu para sempre',
  'loja.perk.excl.giro': 'Seu para sempre · também pode sair no Giro Corvena',
  'loja.perk.rb.a': 'Edição limitada da Temporada 1: fica à venda só na janela dele e não volta nunca mais',
  'loja.perk.rb.b': 'Vem com a pintura exclusiva Rainbow S1 (e aceita todas as outras pinturas)',
  'loja.perk.rb.merito': 'Só com diamantes · 1 por conta · não entra em pacote, VIP, Prêmios de Mérito nem no Mercado',
  'loja.perk.rb.noLuck': 'Só com diamantes · 1 por conta · não entra em pacote, VIP nem no Mercado',
  'loja.perk.rb.giro': 'Só com diamantes · 1 por conta · não entra em pacote, VIP, Giro nem no Mercado',
  'loja.perk.rb.e': 'Seu para sempre: quem chegar depois só vai ver na pista',
  'loja.perk.cars.all': '{n} carros: JDM, Alemães, Brasileiros e Americanos',
  'loja.perk.cars.list': '{n} carros: {list}',
  'loja.perk.cars.b': 'Vão direto para a sua garagem, seus para sempre',
  'loja.perk.cars.d': 'Cada um aceita todas as pinturas, rodas e peças',
  'loja.perk.car.a': 'Um carro do {pack}, seu para sempre',
  'loja.perk.car.pack': 'Um carro de pacote, seu para sempre',
  'loja.perk.car.b': 'Só sai avulso nas ofertas: fora delas, só o pacote inteiro',
  'loja.perk.car.d': 'Aceita todas as pinturas, rodas e peças',
});
// Only the waiting time comes from SECRET_POWER. The sentence writes the unit itself, so
// everySeconds must be in seconds: 20 gives "Atravessa 1 carro a cada 20 s", while a value in
// milliseconds would promise a wait a thousand times too long. The rest is plain wording that no
// value keeps up to date: one car at a time, the three modes where the power works, and that its
// races stay out of the ranking. Whoever changes one of those rules has to change this sentence by
// hand, whereas a new waiting time reaches it by itself.
registerTexts(
  {
    'loja.perk.excl.secret':
      'Atravessa 1 carro a cada {everySeconds} s (solo, Perseguição e pista livre) · corridas com ele não entram no ranking',
  },
  SECRET_POWER,
);

/* Wheels and parts */
registerTexts({
  'loja.perk.rims.a': '{n} rodas: {list}',
  'loja.perk.rims.b': 'Servem em todos os carros, na cor que você quiser',
  'loja.perk.rims.c': 'Combine com os pneus Rua, Semi-slick, Slick ou Drift (grátis)',
  'loja.perk.rims.d': 'Suas para sempre, e mais baratas que uma a uma',
  'loja.perk.rim.a': 'Serve em todos os carros, na cor que você quiser',
  'loja.perk.rim.b': 'Sua para sempre: troque na garagem → Rodas',
  'loja.perk.kit.a': 'Asa de 3 planos, a maior da loja',
  'loja.perk.kit.b': 'Blower de 3 bocas saindo do capô',
  'loja.perk.kit.c': 'Motor à mostra, sem capô por cima',
  'loja.perk.kit.d': 'Escapamento saindo pelo capô',
  'loja.perk.kit.e': 'Escapamento lateral que cospe fogo',
  'loja.perk.kit.f': 'Só no Kit Premium · para sempre, em qualquer carro · os outros pilotos veem no online',
  'loja.perk.parts.a': '{n} peças: {list}',
  'loja.perk.parts.b': 'Misture como quiser: cada peça se troca sozinha',
  'loja.perk.parts.c': 'Suas para sempre, em qualquer carro',
  'loja.perk.part.a': 'Serve em qualquer carro: o encaixe se ajusta sozinho',
  'loja.perk.part.c': 'Sua para sempre: troque na garagem → Peças',
});

/* Paint, light and flame */
registerTexts({
  'loja.perk.pack.a': '{n} itens especiais: {list}',
  'loja.perk.trails.a': '{n} rastros: {list}',
  'loja.perk.trails.c': 'Aparece assim que o carro anda, e os outros pilotos veem no online',
  'loja.perk.trails.d': 'Troque de rastro quando quiser, na garagem → Extras',
  'loja.perk.trail.a': 'Rastro exclusivo, fora do pacote de rastros e do VIP',
  'loja.perk.trail.one': 'Também vem no pacote de rastros e no VIP',
  'loja.perk.trail.c': 'Ligue na garagem → Extras → Rastro',
  'loja.perk.laser.a': 'Dois fachos de laser saindo dos faróis, noite adentro',
  'loja.perk.laser.c': 'Só estilo: não ofusca você nem os outros pilotos',
  'loja.perk.laser.d': 'Seus para sempre, em qualquer carro',
  'loja.perk.laserRgb.a': 'Laser que passa por todas as cores do arco-íris, sem parar',
  'loja.perk.laserRgb.b': 'Ligue na garagem → Extras → Laser no farol',
  'loja.perk.laserRgb.c': 'Fica fora do pacote de lasers e do VIP',
  'loja.perk.laserRgb.d': 'Seu para sempre, em qualquer carro',
  'loja.perk.plate.c': 'Quem vem atrás lê a sua placa, também no online',
  'loja.perk.plate.d': 'Mude o texto e o estilo quando quiser, sem pagar de novo',
  'loja.perk.nitro.a': 'A chama do nitro na cor que você escolheu',
  'loja.perk.nitro.b': 'Escolha nos Ajustes → Cor do fogo',
  'loja.perk.nitro.c': 'Sua para sempre, em qualquer carro',
});

/* Sound */
registerTexts({
  'loja.perk.ecu.a': 'Muda o som do seu motor, na garagem → Som',
  'loja.perk.ecu.c': 'Só som: o carro anda igual, e o módulo é seu para sempre',
  'loja.perk.filtro.b': 'O ronco da admissão aparece quando você pisa fundo',
  'loja.perk.filtro.c': 'Combina com qualquer módulo e turbina, seu para sempre',
  'loja.perk.turbo.a': 'Monte na garagem → Som, em qualquer carro',
  'loja.perk.turbo.b': 'Assobia ao encher e espirra quando você solta o pé',
  'loja.perk.turbo.c': 'Só som: não muda a potência do carro',
  'loja.perk.turbo.d': 'Sua para sempre, sem prazo',
  'loja.perk.fogo.b': 'O escapamento cospe fogo ao soltar o pé e no nitro',
  'loja.perk.fogo.c': 'Os outros pilotos veem a chama, e ela é sua para sempre',
});

/* Accessories */
registerTexts({
  'loja.perk.acc.a': 'Um acessório para o seu carro, na garagem → Extras',
  'loja.perk.acc.b': 'Assenta em qualquer carro, sem ajuste',
  'loja.perk.acc.c': 'Coloque e tire quando quiser',
  'loja.perk.acc.d': 'Seu para sempre, e os outros pilotos veem no online',
  'loja.perk.ui.a': 'Botões, barras e detalhes do jogo inteiro nesta cor',
  'loja.perk.ui.b': 'Troque nos Ajustes, sem reiniciar',
  'loja.perk.p2.fx.a': 'Duas tiras cruzadas em X sobre os faróis, estilo JDM',
  'loja.perk.p2.fx.b': 'Só nos faróis, ou nas lanternas também',
  'loja.perk.p2.fx.c': 'A luz continua a mesma: você enxerga igual',
  'loja.perk.p2.esc.a': 'Rack de teto com escada de alumínio e amarras',
  'loja.perk.p2.esc.b': 'Só no Único Mil: firma de respeito, carro rebaixado',
  'loja.perk.p2.cb.b': 'Cada carro tem o limite dele: a roda nunca atravessa o para-lama',
  'loja.perk.p2.visual': 'Só visual: o carro anda igual',
  'loja.perk.tow.a': 'Garagem → Extras → Fita de reboque: frente, traseira ou as duas, e o lado',
  'loja.perk.tow.b': 'Tecido de verdade: balança com o vento e com a pista',
  'loja.perk.tow.c': 'Sua para sempre, e os outros pilotos veem no online',
});

/* Theme lines */
registerTexts({
  'loja.perk.tema.paint': 'Pintura com efeito próprio, que nenhuma outra tem',
  'loja.perk.tema.neonFx': 'Neon com partículas que saem de baixo do carro',
  'loja.perk.tema.wcol': 'Cor de roda que só existe nesta linha',
  'loja.perk.tema.laser': 'Laser no farol na cor da linha',
  'loja.perk.tema.tow': 'Fita com a estampa da linha',
  'loja.perk.tema.gct': 'Veste a sua Gapcam: estampa viva no bastão e partículas que saem da câmera',
  'loja.perk.tema.sakura': 'Linha Sakura: rosa e pétalas de cerejeira, do rastro ao nitro',
  'loja.perk.tema.toxico': 'Linha Tóxica: verde ácido e bolhas, do rastro ao nitro',
  'loja.perk.tema.tempestade': 'Linha Tempestade: azul elétrico e raios, do rastro ao nitro',
  'loja.perk.tema.gems': 'Só com diamante. O VIP não libera',
  'loja.perk.faixaTema.a': 'Adesivo na lataria, com a cor e o tamanho que você quiser',
  'loja.perk.faixaTema.b': 'Monte na garagem → Extras → Faixas JDM, em qualquer carro',
  'loja.perk.bits.petal': 'Solta pétalas junto com a chama',
  'loja.perk.bits.bubble': 'Solta bolhas junto com a chama',
  'loja.perk.bits.spark': 'Solta faíscas junto com a chama',
});

/* With the numbers of what is sold */
registerTexts(
  {
    'loja.perk.vip.b': 'Os {trails} rastros, as {paints} pinturas especiais e o neon RGB',
    'loja.perk.vip.c': 'Placa personalizada ({plateStyles} estilos) e título acima do seu nome',
    'loja.perk.laser.b':
      '{lasers} cores: vermelho, violeta, verde e azul (troque na garagem → Extras → Laser no farol)',
    'loja.perk.plate.a': 'Seu texto na placa: até {plateLetters} letras ou números',
    'loja.perk.plate.b': '{plateStyles} estilos: Mercosul, preta, cinza antiga, JDM, EUA e neon (brilha no escuro)',
    'loja.perk.p2.cb.a': 'Topo das rodas inclinado para dentro, de 0 a {maxDegrees} graus, na garagem → Rodas',
    'loja.perk.excl.vitrine': 'A Vitrine mostra {slots} carros e troca à meia-noite (ou quando você compra um)',
    'loja.perk.od.packPick':
      '1 pacote de {cars} carros à sua escolha: JDM, Alemães, Brasileiros ou Americanos (você escolhe depois de pagar)',
  },
  {
    trails: TRAILS.length,
    paints: SPECIAL_PAINTS.length,
    plateStyles: PLATE_STYLES.length,
    plateLetters: PLATE_LENGTH,
    lasers: COLOURED_LASERS.length,
    maxDegrees: CAMBER.maxDegrees,
    ...PACK_SIZE,
    ...VITRINE,
  },
);
// Two different spans of days meet in this sentence, and that is why the lock is passed as
// lockedDays. {days} is the period over which OFFER_LIMITS counts its offers, while
// MARKET_LOCK.days is how long a received item stays off the market. Spreading MARKET_LOCK as well
// would let its days replace the other, and both places would lose their difference. With limits
// of 1 a day and 3 in 7 days, and a lock of 10, it reads "1 por dia, até 3 Ofertas do dia a cada 7
// dias" and then "fica 10 dias sem ir para o Mercado". The midnight in Brasília is fixed wording.
registerTexts(
  {
    'loja.perk.od.rules':
      'Vale até a meia-noite (Brasília) · {aDay} por dia, até {most} Ofertas do dia a cada {days} dias · o que vier aqui fica {lockedDays} dias sem ir para o Mercado',
  },
  { ...OFFER_LIMITS, lockedDays: MARKET_LOCK.days },
);
