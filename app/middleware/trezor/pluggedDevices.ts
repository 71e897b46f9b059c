/**
 * Tracks the connected devices, and queues the calls to them. A call is rejected when its device is unplugged or the
 * bridge program exits; its open question to the user ends with it.
 */
import { isEqual } from "es-toolkit";
import { errorMessage } from "#app/helpers/errors.ts";
import { required } from "#app/helpers/required.ts";
import type { Features } from "#proto/gen/trezor_pb.ts";
import type { BridgeProgram, PluggedDevice } from "./bridgeProgram.ts";
import { type Call, callDevice } from "./call.ts";
import type { DevicePayload, Events } from "./interface.ts";

const GONE = "The device was disconnected";
const CANCELLED = "Cancelled";
const LOST = "The Trezor bridge was stopped";

/** A bridge program that was just started needs a moment before it answers: retry until then. */
const START_TRIES = 20;
const START_PAUSE_MS = 100;
/** Before the next question when the list has not changed: a faulty bridge program answers at once every time. */
const SAME_LIST_PAUSE_MS = 1000;

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

const describe = ({ deviceId, label, bootloaderMode }: Features): DevicePayload => ({
  type: "acquired",
  id: deviceId,
  label,
  mode: bootloaderMode ? "bootloader" : "normal",
});

const isNamed = ({ id, mode }: DevicePayload, name: string): boolean =>
  mode === "bootloader" ? name === "bootloader" : id === name;

export type Tell = <Name extends keyof Events>(name: Name, event: Events[Name]) => void;

/**
 * Rejects everything that depends on the bridge program when it exits, including waits for an answer that would never
 * arrive.
 */
type Connection = { ended: Promise<never>; end: (reason: string) => void };

const openConnection = (): Connection => {
  let end: Connection["end"] = () => {};
  const ended = new Promise<never>((_resolve, reject) => {
    end = (reason) => reject(new Error(reason));
  });
  // without a waiting caller, the rejection must not count as unhandled
  ended.catch(() => {});
  return { ended, end };
};

export const followDevices = (program: BridgeProgram, tell: Tell) => {
  /** The devices by path; undefined for one whose features have not been read. */
  const devices = new Map<string, DevicePayload | undefined>();
  let running: Call | undefined;
  let connection: Connection | undefined;

  let queue: Promise<unknown> = Promise.resolve();
  const call = <T>(find: () => Promise<PluggedDevice>, work: (call: Call) => Promise<T>): Promise<T> => {
    const own = connection;
    if (!own) return Promise.reject(new Error(LOST));
    const run = async (call: Call): Promise<T> => {
      if (connection !== own) throw new Error(LOST);
      running = call;
      try {
        return await work(call);
      } finally {
        if (running === call) running = undefined;
      }
    };
    const callNow = () => callDevice(program, find, (event) => tell("interface", event), run);
    const done = queue.then(() => Promise.race([own.ended, callNow()]));
    queue = done.catch(() => {});
    return done;
  };

  const refresh = async (call: Call): Promise<Features> => {
    const features = await call.readFeatures();
    devices.set(call.path, describe(features));
    return features;
  };

  /** Asks for the list again: the sessions in an older one may have ended, and a device refuses a call that names them. */
  const findPlugged = async (isWanted: (path: string) => boolean): Promise<PluggedDevice> => {
    const found = (await program.enumerate()).find(({ path }) => isWanted(path));
    if (!found) throw new Error(GONE);
    return found;
  };

  const greet = async ({ path: newPath }: PluggedDevice): Promise<void> => {
    const own = connection;
    devices.set(newPath, undefined);
    try {
      await call(() => findPlugged((path) => path === newPath), refresh);
      tell("device", {
        type: "device-connect",
        payload: required(devices.get(newPath), "description of the device"),
      });
    } catch (error) {
      // the user has left the device's page, or the program its port
      if (connection !== own) return;
      console.error(`A Trezor can't be used: ${errorMessage(error)}`);
    }
  };

  const take = async (list: readonly PluggedDevice[]): Promise<void> => {
    for (const [path, gone] of [...devices]) {
      if (list.some((plugged) => plugged.path === path)) continue;
      devices.delete(path);
      if (running?.path === path) running.end(GONE);
      if (gone) tell("device", { type: "device-disconnect", payload: gone });
    }
    await Promise.all(list.filter(({ path }) => !devices.has(path)).map(greet));
  };

  const stop = (reason = CANCELLED): void => {
    connection?.end(reason);
    connection = undefined;
    devices.clear();
  };

  const follow = async (own: Connection, first: readonly PluggedDevice[]): Promise<void> => {
    let list = first;
    while (connection === own) {
      try {
        const before = list;
        list = await program.listen(before);
        // not awaited: a new device waits for the running call, and meanwhile that call's device may be unplugged
        if (connection === own) void take(list);
        if (isEqual(list, before)) await pause(SAME_LIST_PAUSE_MS);
      } catch (error) {
        if (connection !== own) return;
        stop(LOST);
        tell("transport", { type: "transport-error", payload: { error: errorMessage(error) } });
      }
    }
  };

  const firstList = async (own: Connection): Promise<PluggedDevice[]> => {
    for (let tries = 1; ; tries++) {
      try {
        return await program.enumerate();
      } catch (error) {
        if (tries === START_TRIES || connection !== own) throw error;
        await pause(START_PAUSE_MS);
      }
    }
  };

  return {
    /** Resolves when the connected devices have been reported. */
    start: async (): Promise<void> => {
      stop();
      const own = openConnection();
      connection = own;
      const list = await Promise.race([own.ended, firstList(own)]);
      tell("transport", { type: "transport-start" });
      await Promise.race([own.ended, take(list)]);
      void follow(own, list);
    },
    stop: () => stop(),
    running: () => running,
    cancel: () => running?.cancel(CANCELLED),
    count: () => devices.size,

    /** Queues a call to the device with this id, and to no other one. */
    call: <T>(name: string, work: (call: Call, features: Features) => Promise<T>): Promise<T> => {
      const find = () =>
        findPlugged((path) => {
          const device = devices.get(path);
          return device !== undefined && isNamed(device, name);
        });
      return call(find, async (running) => {
        const features = await refresh(running);
        if (!isNamed(describe(features), name)) throw new Error(GONE);
        return work(running, features);
      });
    },

    /** Reports a device whose id or label has changed during a call. */
    noticeChange: async (call: Call): Promise<void> => {
      const before = devices.get(call.path);
      const after = describe(await refresh(call));
      if (before?.id === after.id && before.label === after.label) return;
      tell("device", { type: "device-changed", payload: after });
    },
  };
};
