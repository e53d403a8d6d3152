/** Gives a function that runs the tasks which it is handed one at a time, in the order of its calls. */
export function createTurns(): <Result>(task: () => Promise<Result>) => Promise<Result> {
  let lastTurn: Promise<unknown> = Promise.resolve();
  return (task) => {
    const turn = lastTurn.then(task);
    lastTurn = turn.catch(() => {
      // The caller hears of it; the next turn doesn't depend on it.
    });
    return turn;
  };
}
