export { ChannelDetailsPage } from "./ChannelDetailsPage.tsx";
