/** Asia/Shanghai has kept to UTC+8, without summer time, since 1991. */
const OFFSET_MS = 8 * 60 * 60 * 1000;

/** "YYYY-MM-DD HH:MM:SS.mmm" in the Asia/Shanghai zone. */
export function formatShanghaiTime(timestampMs: number): string {
  return new Date(timestampMs + OFFSET_MS).toISOString().slice(0, 23).replace('T', ' ');
}

/** The current time, "YYYY-MM-DD HH:MM:SS" in the Asia/Shanghai zone. */
export function getShanghaiTimeString(): string {
  return formatShanghaiTime(Date.now()).slice(0, 19);
}
