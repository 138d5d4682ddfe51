/** The work as the answer to a tap: further taps while it runs do nothing. */
export function oneAtATime<A extends unknown[]>(
  work: (...values: A) => Promise<void>,
): (...values: A) => Promise<void> {
  let isRunning = false;
  return async (...values) => {
    if (isRunning) return;
    isRunning = true;
    try {
      await work(...values);
    } finally {
      isRunning = false;
    }
  };
}
