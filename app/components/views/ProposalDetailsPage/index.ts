export { ProposalDetailsPage } from "./ProposalDetailsPage.tsx";
