import styles from './WhiteOutlinedImage.module.css';

interface WhiteOutlinedImageProps {
  readonly src: string;
  readonly alt: string;
  /** Design pixels. */
  readonly width: number;
  readonly height: number;
}

/** An image with a white outline around its shape. */
export function WhiteOutlinedImage({ src, alt, width, height }: WhiteOutlinedImageProps) {
  const scale = ((width + 2) * (height + 2)) / (width * height);
  const size = { width: `calc(${width} * var(--u))`, height: `calc(${height} * var(--u))` };
  return (
    <span className={styles.image} style={size}>
      <img src={src} alt="" className={styles.silhouette} style={{ scale }} />
      <img src={src} alt={alt} />
    </span>
  );
}
