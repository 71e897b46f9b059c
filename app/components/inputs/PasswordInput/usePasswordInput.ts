/*
 * Holds one field's visibility, which starts as hidden.
 */
import { useState } from "react";

export const usePasswordInput = () => {
  const [isPasswordVisible, setVisible] = useState(false);
  // Toggles from the latest state, so two quick calls cancel out.
  return { isPasswordVisible, togglePasswordVisibility: () => setVisible((isVisible) => !isVisible) };
};
