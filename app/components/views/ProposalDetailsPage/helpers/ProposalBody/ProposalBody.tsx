import Markdown, { type Components } from "react-markdown";
import { wallet } from "#app/bridge.ts";
import { InvisibleConfirmCivaraModalButton } from "#app/components/buttons/index.ts";
import { CivaraLoading } from "#app/components/indicators/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./ProposalBody.module.css";
import { useParsedProposal } from "./useParsedProposal.ts";

/**
 * The address as the browser reads it: look-alike letters and those that reverse a text are encoded. Without a user name,
 * which could pass for the host.
 */
const plainAddress = (link: string): string =>
  URL.canParse(link) ? Object.assign(new URL(link), { username: "", password: "" }).href : link;

const openLink = (link: string): void => {
  try {
    wallet.openExternalURL(link);
  } catch (error) {
    console.error("A proposal's link was not opened:", error);
  }
};

/** Asks for a confirmation first, because the author of the proposal chose both the text and the address. */
const renderInternalProposalLink: Components["a"] = ({ href = "", children }) => {
  const link = plainAddress(href);
  return (
    <InvisibleConfirmCivaraModalButton
      buttonLabel={children}
      modalTitle={<T id="civara.details.openLinkModal" m="Open Link in External Browser" />}
      modalContent={
        <T
          id="civara.details.openLinkModalDesc"
          m="Click Confirm to open the link: {link} in an external browser."
          values={{ link }}
        />
      }
      onSubmit={() => openLink(link)}
    />
  );
};

/** Images are never loaded: their server would learn who reads the proposal. */
const renderProposalImage: Components["img"] = ({ alt }) => alt;

/** An item of a task list. */
const renderTaskMark: Components["input"] = ({ checked }) => (
  <input type="checkbox" checked={checked} disabled aria-label={checked ? "Done" : "Open"} />
);

const components: Components = {
  a: renderInternalProposalLink,
  img: renderProposalImage,
  input: renderTaskMark,
};

/** A proposal's untrusted text: nothing in it is loaded, run, or opened without a confirmation. */
export const ProposalBody = ({ body }: { body: string }) => {
  const parsed = useParsedProposal(body);
  if (!parsed) {
    return (
      <div className={styles.loading}>
        <CivaraLoading />
      </div>
    );
  }
  if (parsed === "failed") return <div className={styles.plain}>{body}</div>;
  return (
    <div className="markdown-body">
      {/* addresses are shown as text and never used as an attribute */}
      <Markdown components={components} rehypePlugins={[() => () => parsed]} skipHtml urlTransform={(url) => url} />
    </div>
  );
};
