export interface SystemNotice {
  title: string;
  text?: string;
  onPress: () => void;
}

export interface SystemNotices {
  isAvailable: boolean;
  /** Whether the user lets the application notify him; the system asks him once. */
  ask(): Promise<boolean>;
  show(notice: SystemNotice): void;
  closeAll(): void;
}
