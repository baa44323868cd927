interface Answer {
  ok?: boolean;
}

/**
 * For buttons that bring one more thing with each press: a press during the wait for an answer is carried out after it.
 * A refusal ends those that wait, as they would be refused for the same reason.
 */
export function inTurn<Reply extends Answer>(): (work: () => Promise<Reply | undefined>) => Promise<Reply | undefined> {
  let last: Promise<Reply | undefined> = Promise.resolve(undefined);
  let row = {};
  return (work) => {
    const mine = row;
    const carryOut = async (): Promise<Reply | undefined> => {
      const reply = mine === row ? await work() : undefined;
      if (reply?.ok === false) row = {};
      return reply;
    };
    return (last = last.then(carryOut, carryOut));
  };
}
