/*
 * Shows a dialog about the app: what it is, who develops it, where its sources are, and which
 * version is running. The version and the update flag come from the store, and the flag chooses
 * between a link to all releases and one to the notes of the running version. One cancel callback
 * serves both the close mark and the modal itself.
 */
import { ExternalLink } from "#app/components/shared/ExternalLink/ExternalLink.tsx";
import { CODE_SITE, MAIN_SITE } from "#app/constants/endpoints.ts";
import { T } from "#app/i18n/T.tsx";
import { appVersion, updateAvailable } from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import { CloseMark } from "../Modal/CloseMark.tsx";
import { Modal, ModalTitle } from "../Modal/Modal.tsx";
import styles from "./AboutModal.module.css";

const SOURCES = `${CODE_SITE}/tavrel/quelmont`;
/**
 * With an update available the link leads here; otherwise /tag/v and the version are appended, so
 * version 1.2.3 gives /releases/tag/v1.2.3.
 */
const RELEASES = `${SOURCES}/releases`;
const FIRST_YEAR = 2017;

const useAboutModal = () => ({ version: useSelector(appVersion), updateAvailable: useSelector(updateAvailable) });

type Props = { show?: boolean; onCancelModal?: () => void };

export const AboutModal = ({ show, onCancelModal }: Props) => {
  // The flag is only tested for truth, so a missing value shows the "What's New?" link.
  const { version, updateAvailable } = useAboutModal();
  return (
    <Modal show={show} className={styles.about} onCancelModal={onCancelModal}>
      <div className={styles.icon} />
      <div className={styles.content}>
        <ModalTitle className={styles.title}>
          <T id="aboutModal.quelmont" m="Quelmont" />
        </ModalTitle>
        <CloseMark onClick={onCancelModal} />
        <p>
          <T
            id="aboutModal.paragraph1"
            m="Quelmont is a cross-platform graphical wallet for Tavrel, written in TypeScript and built on Electron."
          />
        </p>
        <p>
          <T
            id="aboutModal.paragraph2a"
            m="Quelmont is free and open source software, developed and designed by the global team of"
          />{" "}
          <ExternalLink href={`${MAIN_SITE}/contributors`}>
            <T id="aboutModal.paragraph2b" m="Tavrel contributors" />
          </ExternalLink>
        </p>
        <p>
          <T id="aboutModal.paragraph3" m="Want to help or get involved, check out" />{" "}
          <ExternalLink href={SOURCES}>{SOURCES.replace("https://", "")}</ExternalLink>
        </p>
      </div>
      <div className={styles.bottomArea}>
        <div className={styles.wrapper}>
          <div>
            <T id="aboutModal.version" m="Version" /> {version} -{"\u00a0"}
            {updateAvailable ? (
              <ExternalLink href={RELEASES} className={styles.upgrade}>
                <T id="aboutModal.upgradeAvailable" m="Upgrade Available" />
              </ExternalLink>
            ) : (
              <ExternalLink href={`${RELEASES}/tag/v${version}`}>
                <T id="aboutModal.whatsNew" m="What's New?" />
              </ExternalLink>
            )}
          </div>
          <div>
            {`© ${FIRST_YEAR}–${new Date().getFullYear()} `}
            <ExternalLink href={MAIN_SITE}>Tavrel</ExternalLink>
          </div>
          <div>
            <ExternalLink href={`${SOURCES}/blob/master/LICENSE`}>
              <T id="aboutModal.licensing" m="Licensing information" />
            </ExternalLink>
          </div>
        </div>
      </div>
    </Modal>
  );
};
