export const wait = (milliseconds: number): Promise<void> => new Promise((done) => setTimeout(done, milliseconds));

/** Ends this piece of work, so that a waiting touch or frame comes before the next one. */
export const nextTurn = (): Promise<void> =>
  new Promise((done) => {
    // Browsers slow down timers that follow each other.
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      done();
    };
    port2.postMessage(undefined);
  });
