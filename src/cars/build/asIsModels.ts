/** The muscle cars, whose hand-tuned bodies are always lofted at their own density and keep their exact roof limits. */
export const AS_IS: ReadonlySet<string> = new Set([
  'stallion',
  'ps_s1_neon',
  'stallion67',
  'toross',
  'desafio',
  'carga69',
  'corsario',
  'galgo',
  'impalo',
  'chevaux',
  'fenix',
  'barra70',
  'mavero',
  'rb_hellcat',
  's2_cascavel',
]);
