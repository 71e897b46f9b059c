import type { ReactNode } from "react";
import { useSettings } from "#app/hooks/index.ts";
import { KeyBlueButton } from "../KeyBlueButton/KeyBlueButton.tsx";

type Props = {
  /** The kind of external request, from the constants. */ requestType: string;
  onClick?: () => void;
  children?: ReactNode;
};

/** Allows one kind of external request, and continues only after that. */
export const EnableExternalRequestButton = ({ requestType, onClick, children }: Props) => {
  const { onAddAllowedRequestType } = useSettings();
  return (
    <KeyBlueButton
      onClick={async () => {
        await onAddAllowedRequestType(requestType);
        onClick?.();
      }}
    >
      {children}
    </KeyBlueButton>
  );
};
