export { InvalidRPCVersion } from "./InvalidRPCVersion.tsx";
