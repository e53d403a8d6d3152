declare global {
  var monthMap: Record<string, string> | undefined;
}

export const monthMap: Record<string, string> = {
  Jan: '1',
  Feb: '2',
  Mar: '3',
  Apr: '4',
  May: '5',
  Jun: '6',
  Jul: '7',
  Aug: '8',
  Sep: '9',
  Oct: '10',
  Nov: '11',
  Dec: '12',
};

/** The date rules of a dictionary that lies outside the page script read the table from the window. */
export function publishMonthMap(): void {
  window.monthMap = monthMap;
}
