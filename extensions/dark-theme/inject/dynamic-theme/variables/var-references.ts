// Reads the references to custom properties, var(--name, fallback), that a value holds.

export interface VariableReference {
  name: string;
  /** An empty fallback is one too: `var(--x,)` is valid where `var(--x)` is not. */
  fallback: string | null;
}

export function isVariable(property: string): boolean {
  return property.startsWith('--');
}

export function isVarDependant(value: string): boolean {
  return value.includes('var(');
}

/** Looks back from the dashes alone: from each blank, it would take the square of their number. */
const references = /--(?<=var\(\s*--)[^\s,)]+/g;

/** Gives the names of all variables that a value refers to, in fallbacks too. */
export function findReferences(value: string): readonly string[] {
  return isVarDependant(value) ? (value.match(references) ?? []) : [];
}

/** Takes a reference from "var(" to its closing parenthesis. */
export function getVariableNameAndFallback(reference: string): VariableReference {
  const content = reference.slice('var('.length, -1);
  const comma = content.indexOf(',');
  if (comma < 0) return { name: content.trim(), fallback: null };
  return { name: content.slice(0, comma).trim(), fallback: content.slice(comma + 1).trim() };
}

export function writeReference(variable: string, fallback: string | null): string {
  return fallback === null ? `var(${variable})` : `var(${variable}, ${fallback})`;
}
