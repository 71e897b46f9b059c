/** The questions of the first run, one screen after the other. Each choice is stored before its step counts as done. */
import { wallet } from "#app/bridge.ts";
import * as keys from "#app/constants/config.ts";
import { STANDARD_EXTERNAL_REQUESTS } from "#app/constants/quelmont.ts";
import type { Locale } from "#app/i18n/locales/index.ts";
import type { VisitedTutorialTabs } from "#app/reducers/daemon.ts";
import { type Command, goBack, ofApplication, push, type Step } from "#app/store/index.ts";
import { saveSettings, updateStateSettingsChanged } from "./savedSettings.ts";

const showing = (path: string) => (): Step => (dispatch) => {
  dispatch(push(path));
};

export const showLanguage = showing("/getstarted/language");
export const showPrivacy = showing("/getstarted/privacy");
export const showSpvChoice = showing("/getstarted/spvchoice");
export const showTutorial = showing("/getstarted/tutorial");
export const showGetStarted = showing("/getstarted/initial");

export const selectLanguage =
  ({ language }: Pick<Locale, "language">): Step =>
  (dispatch) => {
    const config = wallet.getGlobalCfg();
    config.set(keys.LOCALE, language);
    config.set(keys.SET_LANGUAGE, false);
    dispatch({ type: "SELECT_LANGUAGE", language });
    dispatch(push("/getstarted"));
  };

export const finishPrivacy = (): Step => (dispatch) => {
  wallet.getGlobalCfg().set(keys.SHOW_PRIVACY, false);
  dispatch({ type: "FINISH_PRIVACY" });
  dispatch(goBack());
};

const choosingPrivacy = (allowed: readonly string[]) => (): Step => (dispatch, getState) => {
  dispatch(updateStateSettingsChanged({ allowedExternalRequests: [...allowed] }));
  void dispatch(saveSettings(getState().settings.tempSettings));
  dispatch(finishPrivacy());
};

export const setupStandardPrivacy = choosingPrivacy(STANDARD_EXTERNAL_REQUESTS);
export const setupDisabledPrivacy = choosingPrivacy([]);

/** Stores the chosen mode without a restart: on the first start, nothing runs yet that would need one. */
export const toggleSpv = (spvMode: boolean): Command =>
  ofApplication(async (dispatch, getState) => {
    dispatch(updateStateSettingsChanged({ spvMode }, true));
    wallet.getGlobalCfg().set(keys.SHOW_SPV_CHOICE, false);
    await dispatch(saveSettings(getState().settings.tempSettings));
    dispatch({ type: "FINISH_SPVCHOICE" });
    dispatch(goBack());
  });

export const finishTutorial = (): Step => (dispatch) => {
  wallet.getGlobalCfg().set(keys.SHOW_TUTORIAL, false);
  dispatch({ type: "FINISH_TUTORIAL" });
  dispatch(push("/getstarted"));
};

export const setVisitedTutorialTabs =
  (visitedTabs: VisitedTutorialTabs): Step =>
  (dispatch) => {
    wallet.getGlobalCfg().set(keys.VISITED_TUTORIAL_TABS, visitedTabs);
    dispatch({ type: "SET_VISITED_TUTORIAL_TABS", visitedTabs });
  };
