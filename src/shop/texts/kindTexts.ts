/** What kind of thing an entry is, and what stands beside its price. */
import { registerTexts } from '@/shell/text/texts';

/* Kinds */
registerTexts({
  'loja.kind.car': 'Carro avulso · oferta',
  'loja.kind.rainbow': 'RAINBOW · S1 · edição limitada',
  'loja.kind.excl': 'Exclusivo · Vitrine Corvena',
  'loja.kind.pass': 'Passe',
  'loja.kind.kit': 'Kit Premium',
  'loja.kind.parts': 'Peças',
  'loja.kind.part': 'Peça',
  'loja.kind.rims': 'Rodas',
  'loja.kind.rim': 'Roda',
  'loja.kind.pack': 'Pacote',
  'loja.kind.visual': 'Visual',
  'loja.kind.cars': 'Carros',
  'loja.kind.trails': 'Rastros',
  'loja.kind.trail': 'Rastro',
  'loja.kind.coins': 'Diamantes',
  'loja.kind.plate': 'Placa',
  'loja.kind.bundle': 'Oferta',
  'loja.kind.perk': 'Giro',
  'loja.kind.acc': 'Acessório',
  'loja.kind.perso': 'Personalização',
  'loja.kind.interior': 'Interior',
  'loja.kind.interiorpack': 'Interior · pacote',
  'loja.kind.nitro': 'Cor do nitro',
  'loja.kind.ecu': 'Módulo de ECU',
  'loja.kind.filtro': 'Filtro de ar',
  'loja.kind.turbo': 'Turbina',
  'loja.kind.fogo': 'Saída de fogo',
  'loja.kind.tema': 'Linha temática',
});

/* Beside a price */
registerTexts({
  'loja.note.bonus': 'inclui {qty} diamantes de bônus',
  'loja.note.pixCard': 'Pix na hora ou cartão à vista',
  'loja.note.pixOnce': 'pagamento único via Pix',
  'loja.note.vipSave': 'economize {pct}% em relação ao mensal',
  'loja.note.vipAdd': 'soma aos dias de VIP que você já tem',
  'loja.note.perTrail': '{n} diamantes por rastro',
  'loja.note.kit': 'as {n} peças mais exclusivas · só no kit',
  'loja.note.excl': 'preço fixo · sem sorteio',
  'loja.note.rainbow': 'edição limitada · só com diamantes',
  'loja.note.sep': 'separado sai {sum} · economize {save} diamantes',
  'loja.note.forever': 'seu para sempre',
  'loja.note.carPack': 'o {pack} inteiro sai {qty} diamantes ({n} carros)',
  'loja.note.perCar': '{n} diamantes por carro',
});
