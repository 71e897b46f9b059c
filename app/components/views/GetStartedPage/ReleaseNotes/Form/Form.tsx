/*
 * Shows the notes of one release next to its image, with links to the releases before and after
 * it. It keeps no state: the parent owns the chosen release and passes new props when a link calls
 * back.
 */
import Documentation from "#app/components/shared/Documentation/index.ts";
import { classNames, Link, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { BackButton, BackButtonArea, Title } from "../../helpers/index.ts";
import styles from "./Form.module.css";

type Props = {
  onSendBack: () => void;
  /**
   * Besides the title's text, this is the key of the notes' container, so two releases with an
   * equal version would share one scroll position.
   */
  version: string;
  docName: string;
  /** The class with the release's image. */
  imgClassName: string;
  /**
   * Both links are shown at either end of the list too, so the parent must cope with a click that
   * leads nowhere.
   */
  onNewerVersion: () => void;
  onOlderVersion: () => void;
};

export const Form = (props: Props) => {
  const { onSendBack, version, docName, imgClassName, onNewerVersion, onOlderVersion } = props;
  return (
    <div>
      <BackButtonArea className={styles.back}>
        <Tooltip content={<T id="releaseNotes.goBack" m="Go back" />}>
          <BackButton onClick={onSendBack} />
        </Tooltip>
      </BackButtonArea>
      <Title className={styles.title}>
        <T id="getStarted.releaseNotesTitle" m="Quelmont v{version} Released" values={{ version }} />
      </Title>
      <div className={styles.navigation}>
        <Link onClick={onNewerVersion}>
          <T id="getStarted.releaseNotes.NewerVersion" m="Newer Version" />
        </Link>
        <Link onClick={onOlderVersion}>
          <T id="getStarted.releaseNotes.OlderVersion" m="Older Version" />
        </Link>
      </div>
      {/* scrolls to the top when another release is chosen */}
      <div key={version} className={styles.releaseNotes}>
        <div className={styles.text}>
          <Documentation name={docName} />
        </div>
        <div className={classNames(styles.image, styles[imgClassName])} />
      </div>
    </div>
  );
};
