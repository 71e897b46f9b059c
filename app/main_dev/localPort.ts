/** Throws for an address such as "127.0.0.1:9110" that leads to another machine. */
export const requireLocalPort = (address: string): void => {
  if (!/^(127\.0\.0\.1|localhost|\[::1\]):\d+$/.test(address)) throw new Error(`${address} is no port of this machine`);
};
