import { useIntl } from "react-intl";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { wallet } from "#app/bridge.ts";
import { PathButton } from "#app/components/buttons/PathButton/PathButton.tsx";
import { Input, type InputProps } from "../Input/Input.tsx";
import { type FileBrowserFilter, FileBrowserFilterNames } from "./FileBrowserFilters.ts";

type Props = Omit<InputProps, "type" | "onChange"> & {
  type?: "directory" | "file";
  /** Opens a dialog for saving instead of opening. */
  save?: boolean;
  filters?: readonly FileBrowserFilter[];
  onChange?: (path: string) => void;
};

/** A path, which can be typed or chosen in the system's file dialog. */
export const PathBrowseInput = ({ type, save, filters = [], onChange, ...props }: Props) => {
  const { formatMessage } = useIntl();

  const browse = async () => {
    const ask = save ? wallet.showSaveDialog : wallet.showOpenDialog;
    const answer = await ask({
      properties: [type === "directory" ? "openDirectory" : "openFile"],
      filters: filters.map(({ key, extensions }) => ({
        key,
        extensions: [...extensions],
        name: formatMessage(FileBrowserFilterNames[key]),
      })),
    });
    const { filePaths, filePath }: { filePaths?: string[]; filePath?: string } = answer;
    const path = filePaths?.[0] ?? filePath;
    if (path) onChange?.(path);
  };

  return (
    <Input {...props} type="text" onChange={({ target }) => onChange?.(target.value)}>
      {/* a dialog that can't be shown counts as cancelled: the path can still be typed */}
      <PathButton disabled={props.disabled} onClick={() => runInBackground(browse())} />
    </Input>
  );
};
