/*
 * Lists links in two groups, one about the project and one for communication. External links are
 * HelpLink entries with a readable address as subtitle, which the helper shown prepares. The
 * constitution and the about entry use modal components instead and have no address. The addresses
 * are put together from constants, and LinksTab itself keeps no state.
 */
import { HelpLink, HelpLinkAboutModal, HelpLinkInfoModal } from "#app/components/buttons/index.ts";
import { Subtitle } from "#app/components/shared/Subtitle/index.ts";
import {
  CHAT_SITE,
  CODE_SITE,
  DOCUMENTATION_SITE,
  MAIN_SITE,
  serviceEndpoints,
  TELEGRAM_SITE,
} from "#app/constants/endpoints.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./LinksTab.module.css";

/**
 * Evaluated once, when the module is first imported. The mainnet explorer is linked whichever
 * network the wallet uses.
 */
const { EXPLORER_PAGES_MAINNET } = serviceEndpoints();
/**
 * Used raw as the link target and through shown as the subtitle. If the site is called host, the
 * subtitle is host/tavrel/quelmont with an invisible zero-width space after each of the two
 * slashes. The scheme is removed first, so its slashes get none. The target must stay without
 * these spaces, as they would become part of the address.
 */
const SOURCES = `${CODE_SITE}/tavrel/quelmont`;
/**
 * Joined once, so that the target and the subtitle of the Telegram entry come from the same text.
 */
const CHANNEL = `${TELEGRAM_SITE}/Tavrel`;

/** Allows a line break after each slash of a long address. */
const shown = (address: string) => ({ address: address.replace("https://", "").replaceAll("/", "/\u200b") });

/** Links to help and news. */
export const LinksTab = () => (
  <>
    <Subtitle title={<T id="help.subtitle.project" m="Project Related" />} />
    <div className={styles.list}>
      <HelpLink
        icon="docs"
        href={DOCUMENTATION_SITE}
        title={<T id="help.documentation" m="Documentation" />}
        subtitle={<T id="help.documentation.subtitle" m="{address}" values={shown(DOCUMENTATION_SITE)} />}
      />
      <HelpLink
        icon="pools"
        href={`${MAIN_SITE}/stakepools`}
        title={<T id="help.stakepools" m=" VSPs" />}
        subtitle={<T id="help.stakepools.subtitle" m="{address}" values={shown(`${MAIN_SITE}/vsp`)} />}
      />
      <HelpLink
        icon="explorer"
        href={EXPLORER_PAGES_MAINNET}
        title={<T id="help.blockchain" m=" Blockchain Explorer" />}
        subtitle={<T id="help.blockchain.subtitle" m="{address}" values={shown(EXPLORER_PAGES_MAINNET)} />}
      />
      <HelpLink
        icon="github"
        href={SOURCES}
        title={<T id="help.github.title" m="GitHub" />}
        subtitle={<T id="help.github.subtitle" m="{address}" values={shown(SOURCES)} />}
      />
      <HelpLinkInfoModal
        icon="constitution"
        document="TavrelConstitution"
        double
        title={<T id="help.constitution" m="Constitution" />}
        subtitle={<T id="help.constitution.subtitle" m="Tavrel Project Constitution" />}
      />
      <HelpLinkAboutModal
        icon="star"
        title={<T id="help.about.quelmont" m="About Quelmont" />}
        subtitle={<T id="help.about.quelmont.subtitle" m="Software Summary" />}
      />
    </div>
    <Subtitle title={<T id="help.subtitle.communications" m="Communications" />} />
    <div className={styles.list}>
      <HelpLink
        icon="matrix"
        href={CHAT_SITE}
        title={<T id="help.matrix" m="Matrix Chat" />}
        subtitle={<T id="help.matrix.subtitle" m="{address}" values={shown(CHAT_SITE)} />}
      />
      <HelpLink
        icon="forum"
        href={CHANNEL}
        title={<T id="help.telegram" m="Telegram" />}
        subtitle={<T id="help.telegram.subtitle" m="{address}" values={shown(CHANNEL)} />}
      />
    </div>
  </>
);
