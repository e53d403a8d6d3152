/** What has been asked since the current look at the page's drawings began. */
const answers = new Map<unknown, Map<unknown, unknown>>();

export function forgetLook(): void {
  answers.clear();
}

/** Asks once a look, as many drawings stand on the same ground. */
export function onceALook<Key, Value>(read: (key: Key) => Value): (key: Key) => Value {
  return (key) => {
    const known = (answers.get(read) ?? new Map()) as Map<Key, Value>;
    answers.set(read, known);
    let value = known.get(key);
    if (value === undefined) known.set(key, (value = read(key)));
    return value;
  };
}
