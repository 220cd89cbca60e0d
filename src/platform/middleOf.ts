interface Size {
  width: number;
  height: number;
}

/** The largest part in the middle of a picture that has the wanted shape. */
export function middleOf(picture: Size, shape: Size) {
  const scale = Math.min(picture.width / shape.width, picture.height / shape.height);
  const width = Math.floor(shape.width * scale);
  const height = Math.floor(shape.height * scale);
  const x = Math.floor((picture.width - width) / 2);
  const y = Math.floor((picture.height - height) / 2);
  return { x, y, width, height };
}
