/** The one rule by which a typed key text becomes the list that the key rotation reads. */
export function splitApiKeys(text: string): string[] {
  const keys = text.split(/[,，]/).map((key) => key.trim());
  return keys.filter(Boolean);
}
