export interface Point {
  x: number;
  y: number;
}

export const clockCenter: Point = { x: 8, y: 8.5 };

/** Where the hands of a clock end at a time of the day. */
export function getClockHands(hours: number, minutes: number): { hour: Point; minute: Point } {
  return {
    hour: getHandEnd(3, ((hours % 12) + minutes / 60) / 12),
    minute: getHandEnd(4, minutes / 60),
  };
}

/** `turn` goes from 0 to 1, clockwise from twelve o'clock. */
function getHandEnd(length: number, turn: number): Point {
  const angle = turn * 2 * Math.PI;
  return {
    x: clockCenter.x + length * Math.sin(angle),
    y: clockCenter.y - length * Math.cos(angle),
  };
}
