/** The part of `gifenc` that is used here, which has no types of its own. */
declare module "gifenc" {
  type Colour = number[];
  type FrameOptions = {
    palette?: Colour[] | undefined;
    transparent?: boolean;
    transparentIndex?: number;
    delay?: number;
    repeat?: number;
    dispose?: number;
  };
  const gifenc: {
    GIFEncoder: () => {
      writeFrame: (indexed: Uint8Array, width: number, height: number, options: FrameOptions) => void;
      finish: () => void;
      bytes: () => Uint8Array;
    };
    quantize: (pixels: Uint8ClampedArray, colours: number) => Colour[];
    applyPalette: (pixels: Uint8ClampedArray, palette: Colour[]) => Uint8Array;
  };
  export default gifenc;
}
