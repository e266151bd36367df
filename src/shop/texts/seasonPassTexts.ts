/** How the shop speaks of the season pass. */
import { registerTexts } from '@/shell/text/texts';

// No values are passed here, so each name in braces has to be filled when the text is shown:
// "+{qty} por nível" with qty 50 reads "+50 por nível". Renaming a placeholder therefore means
// changing its callers too. Some amounts are plain words and follow no table, such as level 30 and
// the four car packs in loja.perk.pass.cars, or the three cars in carsS2. The rule that gold comes
// only from levels reached by playing, never from bought ones, is told in several texts, among
// them loja.sheet.passGold and loja.perk.passlv.d, and they have to change together.
registerTexts({
  'loja.passPremium': 'Passe Premium',
  'loja.go.pass': 'Trilha Premium da temporada',
  'loja.go.passOwned': 'Você já tem · Trilha Premium liberada',
  'loja.pass.level': 'Nível {n}',
  'loja.pass.prize': 'Prêmio',
  'loja.pass.track': 'Trilha Premium',
  'loja.passGives': 'Passe dá',
  'loja.pg.gold': '+{qty} de ouro',
  'loja.pg.goldLine': 'em cada nível jogado',
  'loja.pg.goldLine2': 'nos níveis jogados',
  'loja.pg.carsLine': 'na trilha Premium',
  'loja.pg.visualLine': 'pinturas, neon e rastros',
  'loja.pg.gemsLine': 'espalhados nos níveis',
  'loja.pg.tagLine': 'ao lado do seu nome',
  'loja.selo.perLevel': '+{qty} por nível',
  'loja.selo.gold': 'Ouro extra',
  'loja.selo.cars': 'Carros',
  'loja.selo.visuals': 'Visuais',
  'loja.selo.gems': 'Diamantes',
  'loja.selo.tag': 'Tag PASSE',

  'loja.sp.loading': 'Carregando os prêmios…',
  'loja.sp.title': 'O que vem na trilha Premium',
  'loja.sp.sum': '{lv} níveis · {items} itens + {gems} diamantes',
  'loja.sp.gold': '{qty} de ouro em cada nível jogado',
  'loja.sp.youAre': 'você está no nível {n}',
  'loja.sp.aria': 'Prêmios Premium por nível: arraste para os lados',
  'loja.sp.yours': 'Seu',
  'loja.sp.open': 'Ver o passe completo · grátis e Premium',
  'loja.sheet.passGold':
    'Até {total} de ouro a mais na temporada: +{per} em cada nível que você sobe jogando (nível comprado não dá ouro)',

  'loja.perk.pass.a': 'Abre a trilha Premium da temporada inteira',
  'loja.perk.pass.cars':
    'Pacote de rastros + 1 carro de cada pacote (JDM, Alemães, Brasileiros e Americanos) + o carro exclusivo do Passe no nível 30',
  'loja.perk.pass.carsS2': 'Os 3 carros da Temporada 2 + o carro exclusivo do Passe no último nível',
  'loja.perk.pass.packs': 'Pacotes de carros, rastros, pinturas e neon nos níveis da trilha',
  'loja.perk.pass.c': 'Ouro a mais em cada nível que você sobe jogando',
  'loja.perk.pass.d': 'Os níveis que você já alcançou liberam na hora',
  'loja.perk.pass.e': 'O que você resgatar é seu para sempre',
  'loja.perk.passlv.a': 'Sobe {n} níveis do passe na hora',
  'loja.perk.passlv.b':
    'As recompensas desses níveis ficam liberadas para resgatar (as Premium, se você tiver o Passe Premium)',
  'loja.perk.passlv.c': 'Pode comprar de novo enquanto faltar nível e a temporada estiver aberta',
  'loja.perk.passlv.d':
    'Só com diamantes · o ouro dos níveis (grátis e Premium) só vem nos níveis que você alcança jogando',

  'loja.done.pass': 'Passe Premium liberado! Resgate as recompensas dos níveis que você já alcançou.',
  'loja.done.passlv': '+{n} níveis no passe! Resgate as recompensas na tela do Passe.',
  'loja.done.toPass': 'Ir para o Passe',
});
