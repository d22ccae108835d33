// Only there to have the headers of the tests compiled beforehand.
