/*
 * Stacks all images and moves a "current" class from one to the next on a timer.
 */
import { useEffect, useState } from "react";
import { classNames } from "#app/du-do/index.ts";
import { pictureStyle } from "../../../tutorials/tutorialPictures.ts";
import styles from "./CrossfadingImages.module.css";

const TURN_MS = 1500;

/** Images in the same position that are shown alternately. */
export const CrossfadingImages = ({ images }: { images: readonly string[] }) => {
  const [current, setCurrent] = useState(0);
  // Runs the timer only for two or more images; with three, current goes 0, 1, 2, 0. The cleanup
  // stops it on unmount or when the number of images changes.
  useEffect(() => {
    if (images.length < 2) return;
    const timer = setInterval(() => setCurrent((index) => (index + 1) % images.length), TURN_MS);
    return () => clearInterval(timer);
  }, [images.length]);
  return (
    <div className={styles.imageContainer}>
      {images.map((image, index) => (
        <div
          key={image}
          className={classNames(styles.image, index === current && styles.current)}
          style={pictureStyle(image)}
        />
      ))}
    </div>
  );
};
