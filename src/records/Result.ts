/**
 * Result of a repository's operation: a value, or an error code with a message. Codes: 1 for invalid input or nothing
 * found, 2 for a caught error, 3 for a name that belongs to another player.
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

/** `typeName` is only used in logs. */
export function Result<Value>(value: Value, typeName = typeof value as string): Result<Value> {
  return new ValueResult(value, typeName);
}

Result.error = (errorCode: number, message: string, typeName = ''): ErrorResult =>
  new ErrorResult(errorCode, message, typeName);

/** Runs an operation, and returns error 2 if it throws. */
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
