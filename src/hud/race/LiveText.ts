/** A text with one changing value that is asked for in every step, and so is made anew only when the value changes. */
import { type TextKey, tr } from '@/shell/text/texts';

export class LiveText {
  private value: string | number | null = null;
  private text = '';

  constructor(
    private readonly key: TextKey,
    private readonly placeholder: string,
  ) {}

  with(value: string | number): string {
    if (value !== this.value) this.text = tr(this.key, { [this.placeholder]: value });
    this.value = value;
    return this.text;
  }
}
