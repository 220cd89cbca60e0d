let address = '';

/**
 * Does what somebody at this address of the network asks for. Who sends too much is told apart by it, and
 * keeps nobody else from working.
 */
export function askedFrom<T>(from: string | undefined, work: () => T): T {
  const outer = address;
  address = from ?? '';
  try {
    return work();
  } finally {
    address = outer;
  }
}

/** Nothing where no request is being answered. */
export const askingAddress = () => address;
