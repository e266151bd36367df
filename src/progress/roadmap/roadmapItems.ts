/** The coming improvements, as the board shows them until the server has told how far they are. */

export type RoadmapStatus = 'planejado' | 'producao' | 'testando' | 'chegou';

/**
 * The board reads title, desc and status from an entry; its markup carries no id.
 */
export interface RoadmapItem {
  /**
   * Distinct for each entry in the list below, so an entry can be told apart even if its title is
   * reworded.
   */
  id: string;
  /**
   * Plain text that goes through dataText before it is shown. Together with desc it is searched
   * for luck words, so wording alone can drop an entry where luck is hidden.
   */
  title: string;
  /**
   * May be empty: itemHtml then leaves out the paragraph.
   */
  desc: string;
  /**
   * Picks the chip's label and also ends up in its class name, as in rm-testando, so a new value
   * needs a text and a style as well as a place in STATUSES.
   */
  status: RoadmapStatus;
}

/**
 * The order here is the order on the board, since nothing in roadmapLists sorts; entries of one
 * status need not stand together. As listed, beingMade gives 13: eight in testando and five in
 * producao. withoutLuck drops only the containers entry, which is planejado, so that count stays
 * 13.
 */
export const ROADMAP_ITEMS: readonly RoadmapItem[] = [
  {
    id: 'audio',
    status: 'testando',
    title: 'Áudio sem cortes',
    desc: 'O som do motor e da música vai parar de picotar nos celulares. Já está em teste!',
  },
  {
    id: 'camera',
    status: 'testando',
    title: 'Câmera do seu jeito',
    desc: 'Ajuste a câmera como quiser e mande o código para os amigos usarem igualzinho.',
  },
  {
    id: 'vento',
    status: 'testando',
    title: 'Linhas de vento ajustáveis',
    desc: 'Os riscos de vento nas laterais voltaram mais fortes, com opção para ligar e desligar.',
  },
  {
    id: 'transito',
    status: 'testando',
    title: 'Trânsito com visual novo',
    desc: 'Os carros da estrada vão ganhar um visual mais bonito e caprichado.',
  },
  {
    id: 'online-suave',
    status: 'testando',
    title: 'Online mais suave',
    desc: 'Os carros dos outros pilotos vão andar mais lisinhos na tela, sem pulinhos.',
  },
  {
    id: 'leve',
    status: 'producao',
    title: 'Mais leve em qualquer celular',
    desc: 'Estamos deixando o jogo mais rápido e leve, principalmente nos celulares mais simples.',
  },
  {
    id: 'seguranca',
    status: 'producao',
    title: 'Melhorias de segurança em geral',
    desc: 'Mais proteção para a sua conta e para o jogo ficar justo para todo mundo.',
  },
  {
    id: 'competitivo',
    status: 'producao',
    title: 'Novo modo competitivo',
    desc: 'Um jeito novo de mostrar quem é o melhor piloto. Em breve, mais novidades!',
  },
  {
    id: 'espectador',
    status: 'testando',
    title: 'Online com mais emoção',
    desc: 'Veja quantos estão te assistindo, rádio que corta na batida e a lista da sala mostrando todo mundo.',
  },
  {
    id: 'policia-online',
    status: 'testando',
    title: 'Polícia do online mais esperta',
    desc: 'A polícia das salas online vai desviar melhor do trânsito e grudar na sua traseira.',
  },
  {
    id: 'helicoptero',
    status: 'producao',
    title: 'Helicóptero da polícia',
    desc: 'Apronte demais na fuga e um helicóptero vem atrás de você com holofote. Só um túnel salva!',
  },
  {
    id: 'vagas-extras',
    status: 'testando',
    title: 'Vagas extras nas salas',
    desc: 'Sala cheia não separa mais os amigos: apoiadores e quem for convidado entram mesmo com 16/16.',
  },
  {
    id: 'containers',
    status: 'planejado',
    title: 'Containers de prêmios',
    desc: 'Containers que caem no fim das corridas com upgrades, pinturas e até carros. De graça, todo dia.',
  },
  {
    id: 'drift-real',
    status: 'producao',
    title: 'Drift de verdade',
    desc: 'Com o pneu Drift, o carro vai derrapar como nos jogos de corrida mais realistas: peso, contra-esterço, perde velocidade no drift e ganha nitro derrapando bem.',
  },
];
