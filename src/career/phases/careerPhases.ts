/** The career in the order in which it is driven: twelve chapters, and their 200 fases. */
import type { CarreiraCapitulo, CarreiraFase } from '../rules/phaseRecord';
import { CHAPTER_1, CHAPTER_2, CHAPTER_3 } from './phasesChapters1to3';
import { CHAPTER_4, CHAPTER_5, CHAPTER_6 } from './phasesChapters4to6';
import { CHAPTER_7, CHAPTER_8, CHAPTER_9 } from './phasesChapters7to9';
import { CHAPTER_10, CHAPTER_11, CHAPTER_12 } from './phasesChapters10to12';

/**
 * The order here is the order of play, and `fases` has to equal the number of rows in the
 * chapter's own list. Nothing in this array enforces that; the test beside it walks both together.
 * The counts place each chapter in the flat list: 20, 15 and 15 make the first block end at index
 * 49, so chapter 4 starts at 50. Each `bloco` holds three chapters and 50 fases, so moving a fase
 * between chapters means changing two counts.
 */
const CHAPTERS: readonly CarreiraCapitulo[] = [
  {
    id: 1,
    bloco: 1,
    nome: 'Primeiras noites',
    texto: 'Da Aurora até a Serra: aprenda a correr, fugir e vencer.',
    cor: '#8b3dff',
    biomas: ['Aurora', 'Litorânea', 'Expressa', 'Serra', 'Passo Gelado'],
    fases: 20,
  },
  {
    id: 2,
    bloco: 1,
    nome: 'Litoral em chamas',
    texto: 'Chuva na orla, caminhões na Litorânea e a Rainha da Orla esperando no fim.',
    cor: '#3a74ff',
    biomas: ['Litorânea', 'Orla', 'Serra do Mar'],
    fases: 15,
  },
  {
    id: 3,
    bloco: 1,
    nome: 'Capital',
    texto: 'Marginal, Eixo Monumental e muita polícia. O Imperador fecha o bloco.',
    cor: '#e3262f',
    biomas: ['Expressa', 'Marginal', 'Eixo Monumental', 'Aurora'],
    fases: 15,
  },
  {
    id: 4,
    bloco: 2,
    nome: 'Serra Alta',
    texto: 'Subidas, touge na contramão, caminhões nas curvas e a Baronesa no fim.',
    cor: '#2fbf71',
    biomas: ['Serra', 'Touge'],
    fases: 17,
  },
  {
    id: 5,
    bloco: 2,
    nome: 'Vale da Neblina',
    texto: 'A neblina toma o caminho: sem nitro nem freio lá dentro. O Senhor da Neblina espera.',
    cor: '#9a8cff',
    biomas: ['Serra', 'Neblina', 'Litorânea'],
    fases: 17,
  },
  {
    id: 6,
    bloco: 2,
    nome: 'Rota da Serra',
    texto: 'A Capital e a orla com o céu da Serra. O Barão fecha o bloco.',
    cor: '#1f9e5a',
    biomas: ['Expressa', 'Orla', 'Serra', 'Touge'],
    fases: 16,
  },
  {
    id: 7,
    bloco: 3,
    nome: 'Gelo Eterno',
    texto: 'O Passo Gelado sob a aurora: grids, caçadas, blitz e a Nevasca no fim.',
    cor: '#7fd6ff',
    biomas: ['Passo Gelado', 'Touge'],
    fases: 17,
  },
  {
    id: 8,
    bloco: 3,
    nome: 'Fronteira Glitch',
    texto: 'Desafios sozinho com o mundo travando e rachas no gelo. O Programador espera.',
    cor: '#ff3ddc',
    biomas: ['Glitch', 'Passo Gelado', 'Expressa'],
    fases: 17,
  },
  {
    id: 9,
    bloco: 3,
    nome: 'Gelo e Fogo',
    texto: 'Do Passo Gelado à orla quente e de volta. O Czar do Gelo fecha o bloco.',
    cor: '#ff7a3a',
    biomas: ['Orla', 'Marginal', 'Passo Gelado', 'Neblina'],
    fases: 16,
  },
  {
    id: 10,
    bloco: 4,
    nome: 'Lendas da Madrugada',
    texto: 'Revanches dos chefes e as três rodovias juntas. O Imperador quer a Capital de volta.',
    cor: '#ffb020',
    biomas: ['Aurora', 'Orla', 'Capital', 'Serra', 'Passo Gelado', 'Glitch'],
    fases: 17,
  },
  {
    id: 11,
    bloco: 4,
    nome: 'Noite sem fim',
    texto: 'Grid dos chefes, blitz sem fim e o inverno na orla. O Czar do Gelo volta.',
    cor: '#4d7cff',
    biomas: ['Expressa', 'Serra', 'Touge', 'Neblina', 'Passo Gelado'],
    fases: 17,
  },
  {
    id: 12,
    bloco: 4,
    nome: 'A última noite',
    texto: 'Os campeões no grid, a última caçada e o Rei da Madrugada no fim.',
    cor: '#ff3b3b',
    biomas: ['Capital', 'Serra', 'Neblina', 'Glitch', 'Passo Gelado'],
    fases: 16,
  },
];

/**
 * The freeze is shallow: adding or replacing a chapter throws in a module, but the fields of a
 * chapter and its `biomas` list are held only by their readonly use. It also freezes `CHAPTERS`
 * itself, since no copy is made.
 */
export const CARREIRA_CAPITULOS = Object.freeze(CHAPTERS);

/**
 * One flat list, joined in the order of the chapters, so a fase's index is its place in the whole
 * career: `c3-01` comes after 20 + 15 fases and stands at index 35. Swapping two lists would leave
 * every id intact and still break that order. The spread copies references, so these are the same
 * objects as in the chapter lists, and only the array is frozen.
 */
export const CARREIRA_FASES: readonly CarreiraFase[] = Object.freeze([
  ...[...CHAPTER_1, ...CHAPTER_2, ...CHAPTER_3],
  ...[...CHAPTER_4, ...CHAPTER_5, ...CHAPTER_6],
  ...[...CHAPTER_7, ...CHAPTER_8, ...CHAPTER_9],
  ...[...CHAPTER_10, ...CHAPTER_11, ...CHAPTER_12],
]);
