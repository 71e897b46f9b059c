/*
 * Shows the pages of the exchange setup one below another, in a store state where the exchange is
 * active and a seed is at hand. A second Placed without that state then repeats ConfirmDexSeed to
 * show it with no seed given.
 */
import { ConfirmDexSeed } from "#app/components/views/DexPage/ConfirmDexSeed/ConfirmDexSeed.tsx";
import { CreateDexAcctPage } from "#app/components/views/DexPage/CreateDexAcctPage/CreateDexAcctPage.tsx";
import { CreateWalletsPage } from "#app/components/views/DexPage/CreateWalletsPage/CreateWalletsPage.tsx";
import { DexView } from "#app/components/views/DexPage/DexView/DexView.tsx";
import { EnablePage } from "#app/components/views/DexPage/EnablePage/EnablePage.tsx";
import { InitPage } from "#app/components/views/DexPage/InitPage/InitPage.tsx";
import { Placed } from "#test/gallery/Placed.tsx";
import { Sample } from "#test/gallery/Sample.tsx";

export const title = "Exchange";

/**
 * The shorthand makes the component's name its key, which becomes the sample's title and React
 * key; the order here is the order on the page.
 */
const steps = { EnablePage, InitPage, ConfirmDexSeed, CreateDexAcctPage, CreateWalletsPage, DexView };

/**
 * dexSeed is a function, not a string; it returns 16 characters repeated 4 times, 64 in total.
 */
export default () => (
  <>
    <Placed state={{ dex: { active: true, dexSeed: () => "0123456789abcdef".repeat(4) } }}>
      {Object.entries(steps).map(([name, Step]) => (
        <Sample key={name} title={name} wide bare stacked>
          <Step />
        </Sample>
      ))}
    </Placed>
    <Placed>
      <Sample title="ConfirmDexSeed without a seed" wide bare stacked>
        <ConfirmDexSeed />
      </Sample>
    </Placed>
  </>
);
