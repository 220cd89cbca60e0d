interface Props {
  /** Fields name the bar by it. */
  id: string;
  title: string;
  backgroundColor: string;
  buttonColor: string;
  titleColor: string;
}

/** Only the number pad of iOS lacks a key that closes it. */
export function KeyboardDoneBar(_props: Props) {
  return null;
}
