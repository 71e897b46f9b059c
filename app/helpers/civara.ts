import { base64 } from "@scure/base";
import {
  PROPOSAL_INDEX_MD_FILE,
  PROPOSAL_METADATA_FILE,
  PROPOSAL_VOTE_METADATA_FILE,
} from "#app/constants/governance.ts";
import { MAX_NAME, type RawProposal } from "./serviceAnswers.ts";

/** A proposal whose texts have been read from its files. */
export type ParsedProposal = RawProposal & {
  /** The token of the request for proposals that this proposal answers. */
  linkto?: string;
};

/** Throws when a file's content does not match its name. */
export const parseRawProposal = <P extends RawProposal>(proposal: P): P & ParsedProposal => {
  const textOf = (name: string): string => {
    const payload = proposal.files?.find((file) => file.name === name)?.payload;
    try {
      return payload ? new TextDecoder("utf-8", { fatal: true }).decode(base64.decode(payload)) : "";
    } catch {
      throw new Error(`The proposal's file ${name} is no text`);
    }
  };
  const memberOf = (fileName: string, member: string): string | undefined => {
    const value = JSON.parse(textOf(fileName) || "{}")?.[member];
    return typeof value === "string" ? value.slice(0, MAX_NAME) : undefined;
  };
  return {
    ...proposal,
    name: memberOf(PROPOSAL_METADATA_FILE, "name") || proposal.name,
    description: textOf(PROPOSAL_INDEX_MD_FILE) || proposal.description,
    linkto: memberOf(PROPOSAL_VOTE_METADATA_FILE, "linkto"),
  };
};
