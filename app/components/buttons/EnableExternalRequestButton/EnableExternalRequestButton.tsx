import type { ReactNode } from "react";
import { useSettings } from "#app/hooks/index.ts";
import { KeyBlueButton } from "../KeyBlueButton/KeyBlueButton.tsx";

type Props = {
  /** One kind of request, as the constants name them. */ requestType: string;
  onClick?: () => void;
  children?: ReactNode;
};

/** Allows one kind of request to the outside, and only then goes on. */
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
