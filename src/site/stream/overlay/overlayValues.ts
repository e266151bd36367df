/** How the overlay reads what a session tells it. Whatever is missing or odd has a plain default, never a gap. */
import { isHexColour } from '@/base/cssColor';
import { isFiniteNumber } from '@/base/fields';

export function color(value: unknown, fallback: string): string {
  return isHexColour(value) ? value : fallback;
}

export function txt(value: unknown, longest: number): string {
  return String(value ?? '').slice(0, longest);
}

export function num(value: unknown): string {
  return (Number(value) || 0).toLocaleString('pt-BR');
}

export function numberOr(value: unknown, fallback: number): number {
  return isFiniteNumber(value) ? value : fallback;
}
