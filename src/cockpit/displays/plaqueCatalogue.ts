/** The placards for the passenger's side of the dashboard. The server knows them too, so nothing here draws. */

export interface Plaque {
  readonly id: string;
  readonly lines: readonly [string, string?];
  readonly style: 'alert' | 'silver' | 'race' | 'neon';
  readonly glow?: string;
}

/** Their texts stand in every language as they are. */
export const PLAQUES: readonly Plaque[] = [
  { id: 'cuidado', lines: ['CUIDADO', 'PEÇAS PODEM SE SOLTAR'], style: 'alert' },
  { id: 'radio', lines: ['NÃO TOQUE', 'NO RÁDIO'], style: 'silver' },
  { id: 'alma', lines: ['MOTOR DE RUA', 'ALMA DE PISTA'], style: 'race' },
  { id: 'projeto', lines: ['PROJETO', 'EM ANDAMENTO'], style: 'alert' },
  { id: 're', lines: ['CARRO SEM', 'MARCHA RÉ'], style: 'silver' },
  { id: 'gasolina', lines: ['CHEIRO DE GASOLINA', 'É PERFUME'], style: 'silver' },
  { id: 'fe', lines: ['SEM FREIO', 'SÓ FÉ'], style: 'neon', glow: '#ff3bd5' },
  { id: 'role', lines: ['ROLÊ CORVENA'], style: 'neon', glow: '#3fe0ff' },
  { id: 'passageiro', lines: ['PASSAGEIRO', 'NÃO OPINA'], style: 'race' },
];

/** Null for none; an interior that names no placard, or an unknown one, carries the first. */
export function plaqueOf(id: string | undefined): Plaque | null {
  return id === 'none' ? null : (PLAQUES.find((plaque) => plaque.id === id) ?? PLAQUES[0]);
}
