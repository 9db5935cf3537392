import { RequestError, type Reply } from '@/core/request'

/** What a payment costs, or the back end's reason against it, such as the least amount: asking again wouldn't help. */
export async function quoteOrRefusal<Quote>(
  asked: Reply<Quote>,
): Promise<{ quote?: Quote; refusal?: string } | undefined> {
  try {
    const quote = await asked
    return quote && { quote }
  } catch (error) {
    if (error instanceof RequestError && error.code !== undefined) return { refusal: error.message }
    throw error
  }
}
