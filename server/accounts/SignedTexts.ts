import { createHmac, timingSafeEqual } from 'node:crypto';

/** Creates and checks short-lived tokens, signed by this installation. */
export class SignedTexts<Content extends object> {
  constructor(
    private readonly secret: string,
    private readonly clock: () => number,
    private readonly lifetime: number,
  ) {}

  issue(content: Content): string {
    const body = JSON.stringify({ content, expires: this.clock() + this.lifetime });
    const text = Buffer.from(body).toString('base64url');
    return `${text}.${this.sign(text)}`;
  }

  /** Returns undefined if the token is forged or has expired. */
  read(signed: string): Content | undefined {
    const [text = '', signature = ''] = signed.split('.');
    const wanted = Buffer.from(this.sign(text));
    const given = Buffer.from(signature);
    if (wanted.length !== given.length || !timingSafeEqual(wanted, given)) return undefined;
    const { content, expires } = JSON.parse(Buffer.from(text, 'base64url').toString());
    return expires > this.clock() ? content : undefined;
  }

  private sign(text: string): string {
    return createHmac('sha256', this.secret).update(text).digest('base64url');
  }
}
