import { VSPSelect } from "#app/components/inputs/index.ts";
import type { AvailableVSP } from "#app/reducers/vsp.ts";
import { Sample } from "#test/gallery/Sample.tsx";

const listed = (host: string, feepercentage: number, outdated = false): AvailableVSP => ({
  host,
  label: host,
  value: host,
  outdated,
  vspData: { network: "testnet", ballotdversion: outdated ? "1.0.0" : "1.3.0", feepercentage, closed: false },
});

const vsps = [
  listed("vsp.stakeharbour.example", 1),
  listed("old.example", 0.5, true),
  listed("a-very-long-name-of-a-voting-service-provider.somewhere-far-away.example", 2.5),
];

export const title = "Staking";

export default () => (
  <>
    <Sample title="VSP chooser" wide top>
      <VSPSelect options={vsps} />
      <VSPSelect options={vsps} value={{ host: "vsp.stakeharbour.example", pubkey: "key" }} />
      <VSPSelect
        options={vsps}
        value={{ host: "vsp.stakeharbour.example", pubkey: "key" }}
        selectWithBigFont
        isDisabled
      />
    </Sample>
    <Sample title="VSP chooser, asking and refused" wide top>
      <VSPSelect options={vsps} value={{ host: "slow.example" }} />
      <VSPSelect options={vsps} value={{ host: "late.example" }} />
      <VSPSelect options={undefined} />
    </Sample>
  </>
);
