/**
 * What an operation of a repository hands back: a value, or a code with a message.
 * Codes: 1 bad input or nothing found, 2 a caught failure, 3 the name belongs to somebody else.
 */
export type Result<Value> = ValueResult<Value> | ErrorResult;

class ValueResult<Value> {
  readonly ok = true;
  constructor(
    readonly value: Value,
    private readonly typeName: string,
  ) {}

  toString(): string {
    return `Result<${this.typeName}>(value: ${this.value})`;
  }
}

class ErrorResult {
  readonly ok = false;
  constructor(
    readonly errorCode: number,
    readonly message: string,
    private readonly typeName: string,
  ) {}

  toString(): string {
    return `Result<${this.typeName}>.error(errorCode: ${this.errorCode}, message: ${this.message})`;
  }
}

/** `typeName` only serves the text form, for logs. */
export function Result<Value>(value: Value, typeName = typeof value as string): Result<Value> {
  return new ValueResult(value, typeName);
}

Result.error = (errorCode: number, message: string, typeName = ''): ErrorResult =>
  new ErrorResult(errorCode, message, typeName);

/** Runs an operation; whatever it throws becomes error 2. */
Result.of = async <Value>(run: () => Promise<Result<Value>>, typeName?: string): Promise<Result<Value>> => {
  try {
    return await run();
  } catch (error) {
    return new ErrorResult(2, errorText(error), typeName ?? '');
  }
};

export function errorText(error: unknown): string {
  return error instanceof Error ? error.message : String(error);
}
