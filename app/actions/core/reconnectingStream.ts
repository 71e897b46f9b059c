/**
 * Keeps one of the daemon's streams open as long as the wallet, and never two of the same kind.
 *
 * A stream that breaks off is reopened after a pause. `onOpen` is called after every opening and has to load what was
 * missed in between.
 */
import type { StreamedResponse } from "#app/constants/records.ts";
import { errorText, hasReason } from "#app/helpers/errors.ts";
import { perSession, type Session, WalletClosed } from "#app/store/index.ts";

const REOPEN_DELAY = 5000;
/** The number of consecutive failures after which the user is told. */
const LOSSES_UNTIL_NOTICE = 5;

export type KeptStream<Data> = {
  name: string;
  open: () => Promise<StreamedResponse<Data>>;
  /** A successful call resets the failure count. */
  onOpen: (stream: StreamedResponse<Data>) => Promise<unknown>;
  onData: (data: Data) => unknown;
  /** Called when the stream has ended, whether or not it will be reopened. */
  onEnd: () => unknown;
  onLastingLoss: (error: unknown) => unknown;
};

const streamsOf = perSession(() => new Map<string, Promise<void>>());

/**
 * Resolves once the stream is open, and rejects when it cannot be opened. If the stream is open already, returns that
 * one.
 */
export const keepStream = <Data>(session: Session, stream: KeptStream<Data>): Promise<void> => {
  const streams = streamsOf(session);
  const opened = streams.get(stream.name) ?? keep(session, stream, () => streams.delete(stream.name));
  streams.set(stream.name, opened);
  return opened;
};

const keep = async <Data>(
  session: Session,
  { name, open, onOpen, onData, onEnd, onLastingLoss }: KeptStream<Data>,
  forget: () => void,
): Promise<void> => {
  let losses = 0;

  const start = async () => {
    const stream = await open();
    session.follow(stream, {
      data: onData,
      end: (error) => {
        onEnd();
        if (hasReason(error, "CANCELLED")) forget();
        else lost(error ?? "the stream ended");
      },
    });
    onOpen(stream).then(
      () => {
        losses = 0;
      },
      (error) => {
        if (!(error instanceof WalletClosed)) console.error(`${name}: what came meanwhile could not be read:`, error);
      },
    );
  };

  const lost = (error: unknown) => {
    if (!session.isOpen) return;
    console.error(`${name} error received:`, errorText(error));
    losses += 1;
    if (losses === LOSSES_UNTIL_NOTICE) onLastingLoss(error);
    session.after(REOPEN_DELAY, () => start().catch(lost));
  };

  try {
    await start();
  } catch (error) {
    forget();
    throw error;
  }
};
