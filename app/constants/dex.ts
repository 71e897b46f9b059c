// The exchange server proposed on each network.
export const MainNetDexServer = "dex.quelmont.invalid:7232";
export const TestNetDexServer = "dex-test.quelmont.invalid:17232";
